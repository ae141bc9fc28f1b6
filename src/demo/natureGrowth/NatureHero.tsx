import { clamp } from '#base/clamp.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { useTranslation } from '#texts/texts.ts';
import { FlameIcon, SproutIcon } from '#ui/icons/icons.ts';
import { natureCopy } from './natureCopy.ts';
import { NatureSprout } from './NatureSprout.tsx';

/** The user's level as a sprout, and how much it still has to grow. */
export function NatureHero({ home: { level, streak_days } }: { home: GrowthHome }) {
  const { t } = useTranslation();
  const { current, next, total_xp, xp_to_next, progress_percent } = level;
  const progress = clamp(progress_percent, 0, 100);
  return (
    <section
      aria-label={t('growth.xpProgress')}
      className="vl-card vl-nature-card bg-linear-to-br from-accent-soft to-panel"
    >
      <div className="flex flex-wrap items-start justify-between gap-4">
        <div className="grid min-w-0 flex-1 basis-40 gap-1">
          <p className="flex flex-wrap items-center gap-1.5 text-sm text-muted">
            <SproutIcon size={16} className="text-accent" />
            Lv.{current.level}
            {current.description && ` · ${current.description}`}
          </p>
          <p className="text-3xl font-semibold tabular-nums">
            {total_xp} <small className="text-sm font-medium text-muted">XP</small>
          </p>
        </div>
        <NatureSprout stage={current.level} />
      </div>
      <div className="grid gap-1.5">
        <div
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- no browser lets its own bar grow like this
          role="progressbar"
          aria-label={t('growth.xpProgress')}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={progress}
          className="h-2 overflow-hidden rounded-full bg-ink/10"
        >
          <div
            className="h-full origin-left rounded-full bg-accent transition-transform duration-500 motion-reduce:transition-none"
            style={{ transform: `scaleX(${progress / 100})` }}
          />
        </div>
        <p className="flex justify-between gap-4 text-sm text-muted">
          {next ? natureCopy.toNext(xp_to_next, next.level) : natureCopy.maxed}
          <span className="tabular-nums">{Math.round(progress)}%</span>
        </p>
      </div>
      <p className="flex items-center gap-1.5 justify-self-start rounded-full bg-panel px-3 py-1 text-sm">
        <FlameIcon size={15} className="text-warn" />
        {natureCopy.streak(streak_days)}
      </p>
    </section>
  );
}
