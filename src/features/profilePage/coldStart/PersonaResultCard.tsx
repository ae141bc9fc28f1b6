import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PersonaImage } from '../persona/PersonaImage.tsx';
import { PersonaTags } from '../persona/PersonaTags.tsx';
import type { ProfileOnboarding } from '#features/profile/persona/personaOnboarding.ts';
import { type GoalLabels, goalLabelsOf } from './chosenGoals.ts';
import './coldStart.css';

interface PersonaResultCardProps {
  /** With all questions answered. */
  state: ProfileOnboarding;
  /** For goals that the state itself no longer names. */
  goalLabels: GoalLabels;
  nickname: string;
  onEnter: () => void;
  onShare?: () => void;
}

/** The first persona, and where its user starts from. */
export function PersonaResultCard({
  state,
  goalLabels,
  nickname,
  onEnter,
  onShare,
}: PersonaResultCardProps) {
  const { t } = useTranslation();
  const { personality, starting_point: start } = state;
  const labels = { ...goalLabels, ...goalLabelsOf(state) };
  const goals = [...(start?.presets.map((preset) => labels[preset]) ?? []), start?.custom_goal];
  const named = goals.filter(Boolean);
  return (
    <article className="vl-cold-result">
      {personality && (
        <header>
          <PersonaImage imageKey={personality.image_key} code={personality.code} />
          <p>{t('profileCold.hey', { name: nickname || t('profileCold.friend') })}</p>
          <p className="text-muted">{t('profileCold.youAre')}</p>
          <h3>{personality.title}</h3>
          <p>{personality.sentence}</p>
          <PersonaTags tags={personality.tags} />
        </header>
      )}
      {start && (
        <section>
          <h4>{t('profileCold.startTitle')}</h4>
          <p>{start.sentence}</p>
          {named.length > 0 && (
            <ul aria-label={t('profileCold.task2Title')}>
              {named.map((goal) => (
                <li key={goal}>{goal}</li>
              ))}
            </ul>
          )}
        </section>
      )}
      <p className="vl-cold-step__legal">{t('profileCold.disclaimer')}</p>
      <footer>
        {onShare && (
          <Button variant="secondary" size="lg" onClick={onShare}>
            {t('profileShare.title')}
          </Button>
        )}
        <Button size="lg" onClick={onEnter}>
          {t('profileCold.enter')}
        </Button>
      </footer>
    </article>
  );
}
