/*
 * Draws a sprout as an SVG whose leaves and stem height follow from the stage. NatureSprout sets
 * the number of leaves and calls leaf for each outline. NatureHero.tsx has its own functions with
 * the same numbers, so a change here does not alter the drawing there.
 */
import { clamp } from '#base/clamp.ts';

const stemX = 40;

/** A blade that grows sideways from the stem. */
function leaf(index: number): string {
  // The transformOrigin below uses the same formula, so the two must stay equal.
  const y = 66 - 9 * index;
  const size = 1 - 0.06 * index;
  const side = index % 2 === 0 ? -1 : 1;
  // For index 5 the base is at 21 and the size is 0.7, so the tip is at about 51.9 across and 11.9
  // down.
  const tip = `${stemX + side * 17 * size} ${y - 13 * size}`;
  const at = (across: number, up: number) => `${stemX + side * across * size} ${y - up * size}`;
  return `M${stemX} ${y}C${at(3, 9)} ${at(10, 14)} ${tip}C${at(16, 5)} ${at(9, 0)} ${stemX} ${y}Z`;
}

/** A sprout with one leaf more than the level, up to six. */
export function NatureSprout({ stage }: { stage: number }) {
  // Stage 0 still gives 2 leaves, and stage 5 or more gives 6.
  const leaves = clamp(stage + 1, 2, 6);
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
