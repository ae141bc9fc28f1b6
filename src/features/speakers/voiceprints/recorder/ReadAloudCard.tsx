import { useTranslation } from '#i18n/texts.ts';
import { longestSample, shortestSample } from './sampleRules.ts';
import { splitPassage } from './splitPassage.ts';

interface ReadAloudCardProps {
  /** Topic to speak about, shown instead of a text to read aloud. */
  prompt?: string;
  /** Whether the microphone is recording. */
  live: boolean;
}

/** Shows the text that the user reads aloud for a voice sample. */
export function ReadAloudCard({ prompt, live }: ReadAloudCardProps) {
  const { t } = useTranslation();
  return (
    <div className="grid gap-2">
      <section className="grid gap-3 rounded-lg border border-line bg-panel p-4">
        <header className="flex items-center justify-between gap-3 text-xs text-muted empty:hidden">
          {!prompt && <p>{t('settings.vpReadAloud')}</p>}
          {live && (
            <span className="ml-auto flex items-center gap-1.5 font-medium text-danger">
              <i className="size-2 rounded-full bg-danger motion-safe:animate-pulse" />
              REC
            </span>
          )}
        </header>
        <div className="grid gap-1.5 text-base text-pretty">
          {splitPassage(prompt ?? t('settings.vpPassage')).map((line, index) => (
            <p key={index}>{line}</p>
          ))}
        </div>
      </section>
      <p className="text-xs text-muted">
        {t('settings.vpInstruction', { min: shortestSample, max: longestSample })}
      </p>
    </div>
  );
}
