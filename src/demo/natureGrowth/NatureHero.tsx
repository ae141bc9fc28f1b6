/*
 * Shows the level card: the XP total, a progress bar, the streak and a sprout that grows with the
 * level. NatureHero passes the current level to NatureSprout, which works out the number of leaves
 * and the height of the stem and asks leaf for the outline of each leaf. The drawing uses a box of
 * 80 by 80 units in which y grows downwards, so a smaller y is higher up.
 */
import { clamp } from '#base/clamp.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { useTranslation } from '#i18n/texts.ts';
import { FlameIcon, SproutIcon } from '#ui/icons/icons.ts';
import { natureCopy } from './natureCopy.ts';

/**
 * The middle of the 80 units. The stem, the leaves, the ellipse at the bottom and the dot at the
 * top are all placed around it.
 */
const stemX = 40;

/** Returns the SVG path of a leaf. The leaves grow on alternating sides of the stem. */
function leaf(index: number): string {
  // The lowest leaf starts at 66, and each further leaf starts 9 units higher. The transformOrigin
  // below repeats this formula so that a leaf is transformed around its own base. Change both
  // together.
  const y = 66 - 9 * index;
  // Higher leaves are smaller: index 0 has the full size, and index 5, the last one, has 1 - 0.3 =
  // 0.7.
  const size = 1 - 0.06 * index;
  const side = index % 2 === 0 ? -1 : 1;
  // For index 0 the side is -1, so the tip is at x 40 - 17 = 23 and y 66 - 13 = 53, to the upper
  // left of the base.
  const tip = `${stemX + side * 17 * size} ${y - 13 * size}`;
  // Turns a distance from the base into a point, mirrored by side and scaled by size, so one set
  // of numbers serves all leaves.
  const at = (across: number, up: number) => `${stemX + side * across * size} ${y - up * size}`;
  // One curve runs from the base to the tip and a second one returns along the other edge, which
  // closes the shape for filling.
  return `M${stemX} ${y}C${at(3, 9)} ${at(10, 14)} ${tip}C${at(16, 5)} ${at(9, 0)} ${stemX} ${y}Z`;
}

/** Draws a sprout. The number of leaves is the level plus one, but at most six. */
function NatureSprout({ stage }: { stage: number }) {
  // Levels 1 to 5 give 2 to 6 leaves. From level 5 on the number stays at 6 and the dot is added
  // at the top.
  const leaves = clamp(stage + 1, 2, 6);
  // The stem ends 5 units above the base of the highest leaf. With 6 leaves it ends at 70 - 54 =
  // 16, and the last leaf starts at 66 - 45 = 21.
  const top = 70 - 9 * leaves;
  return (
    <svg viewBox="0 0 80 80" className="vl-nature-sprout" aria-hidden>
      <ellipse cx={stemX} cy={74} rx={22} ry={3.5} className="fill-ink/10" />
      <path
        d={`M${stemX} 74Q${stemX + 2.5} ${(74 + top) / 2} ${stemX} ${top}`}
        className="fill-none stroke-accent stroke-2"
        strokeLinecap="round"
      />
      {Array.from({ length: leaves }, (_, index) => (
        <path
          key={index}
          d={leaf(index)}
          className="vl-nature-sprout__leaf"
          data-young={index >= leaves - 2 || undefined}
          style={{
            transformOrigin: `${stemX}px ${66 - 9 * index}px`,
            animationDelay: `${70 * index}ms`,
          }}
        />
      ))}
      {stage >= 5 && <circle cx={stemX} cy={top - 2} r={3} className="fill-warn" />}
    </svg>
  );
}

/** Shows the user's level as a sprout, with the progress towards the next level. */
export function NatureHero({ home: { level, streak_days } }: { home: GrowthHome }) {
  const { t } = useTranslation();
  const { current, next, total_xp, xp_to_next, progress_percent } = level;
  // The bar and aria-valuenow need a value from 0 to 100, so 130 becomes 100. Only the text is
  // rounded: 99.6 reads as 100% while the bar is scaled to 0.996.
  const progress = clamp(progress_percent, 0, 100);
  return (
    <section
      aria-label={t('growth.xpProgress')}
      className="vl-card vl-nature-card bg-linear-to-br from-accent-soft to-panel"
    >
      <div className="flex flex-wrap items-start justify-between gap-4">
        <div className="grid min-w-0 flex-1 basis-[10rem] gap-1">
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
