import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { CheckIcon, ChevronRightIcon, LockIcon } from '#ui/icons/icons.ts';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { PersonaCodesWheel } from '../persona/PersonaCodesWheel.tsx';
import './coldStart.css';

interface ColdStartEntryProps {
  nickname: string;
  /** The first of the two tasks is done. */
  hasTendency: boolean;
  onContinue: () => void;
  onLater?: () => void;
}

/** What the persona card will look like, and the two tasks that lead to it. */
export function ColdStartEntry({
  nickname,
  hasTendency,
  onContinue,
  onLater,
}: ColdStartEntryProps) {
  const { t } = useTranslation();
  const done = hasTendency ? 1 : 0;
  const tasks = [
    { title: t('profileCold.task1Title'), isDone: hasTendency, isCurrent: !hasTendency },
    { title: t('profileCold.task2Title'), isDone: false, isCurrent: hasTendency },
  ];
  return (
    <section className="vl-cold-entry">
      <div className="vl-cold-entry__preview">
        <div aria-hidden>
          <p className="vl-cold-eyebrow">
            {t('profileCold.previewEyebrow')}
            <span>
              <LockIcon size={12} />
              {t('profileCold.lockBadge', { n: 2 - done })}
            </span>
          </p>
          <p>{t('profileCold.hey', { name: nickname || t('profileCold.friend') })}</p>
          <p className="vl-cold-entry__blank">
            {t('profileCold.youAre')} <b>?</b>
          </p>
          <p className="vl-cold-entry__tags">
            {[54, 72, 48, 62].map((width) => (
              <span key={width} style={{ width }} />
            ))}
          </p>
          <p className="vl-cold-entry__start">
            {t('profileCold.startTitle')}
            <span />
            <span />
          </p>
        </div>
        <PersonaCodesWheel />
      </div>
      <div className="vl-cold-entry__tasks">
        <h2>
          {t('profileCold.heroTop')} <BrandWord />
        </h2>
        <p className="vl-cold-entry__progress">
          {t('profileCold.progressLabel')}
          <span>{done}/2</span>
        </p>
        <ProgressBar percent={done * 50} label={t('profileCold.progressLabel')} />
        <ol>
          {tasks.map(({ title, isDone, isCurrent }, at) => (
            <li key={title}>
              <button
                type="button"
                disabled={isDone}
                aria-current={isCurrent ? 'step' : undefined}
                onClick={onContinue}
              >
                <span className="vl-cold-entry__number">
                  {isDone ? <CheckIcon size={16} /> : at + 1}
                </span>
                <b>{title}</b>
                {isDone ? (
                  <span>{t('profileCold.stepDone')}</span>
                ) : (
                  <span>
                    {t('profileCold.go')}
                    <ChevronRightIcon size={14} />
                  </span>
                )}
              </button>
            </li>
          ))}
        </ol>
        <Button size="lg" onClick={onContinue}>
          {t(hasTendency ? 'profileCold.next' : 'profileCold.entryCta')}
        </Button>
        {onLater && (
          <Button variant="ghost" onClick={onLater}>
            {t('profileCold.later')}
          </Button>
        )}
      </div>
    </section>
  );
}
