/*
 * Draws an SVG badge from the colours and glyph in `emblemTiers`, layering a gradient rim, a
 * gradient body, a highlight clipped to the body, and the glyph on top. The level picks the tier,
 * and the tier alone decides the look, including the stars from tiers 5 and 9. The gradients and
 * the clip path are defined once per badge and referenced by id.
 */
import { useId } from 'react';
import { clamp } from '#base/clamp.ts';
import { emblemTiers, hexagon, star } from './emblemShapes.ts';

/** Draws the badge of a level. High levels have one or two stars. */
export function LevelEmblem({ level, size }: { level: number; size: number }) {
  // Ids in an SVG apply to the whole document, so a shared id would let one badge take another's
  // gradients.
  const id = useId();
  // Keeps the index in range: with ten tiers, level 12 draws tier 10 with both stars.
  const tier = clamp(level, 1, emblemTiers.length);
  const { glyph: Glyph, rim, from, to } = emblemTiers[tier - 1]!;
  const part = (name: string) => `${id}-${name}`;
  const paint = (name: string) => `url(#${part(name)})`;
  return (
    <svg aria-hidden width={size} height={size} viewBox="0 0 100 100" className="shrink-0">
      <defs>
        <linearGradient id={part('rim')} x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" stopColor={rim} />
          <stop offset="1" stopColor={rim} stopOpacity="0.55" />
        </linearGradient>
        <linearGradient id={part('body')} x1="0" y1="0" x2="1" y2="1">
          <stop offset="0" stopColor={from} />
          <stop offset="1" stopColor={to} />
        </linearGradient>
        <clipPath id={part('clip')}>
          <polygon points={hexagon(37)} />
        </clipPath>
      </defs>
      <g strokeLinejoin="round">
        <polygon points={hexagon(43)} fill={paint('rim')} stroke={paint('rim')} strokeWidth="8" />
        <polygon points={hexagon(36)} fill={paint('body')} stroke={paint('body')} strokeWidth="5" />
      </g>
      <ellipse
        cx="38"
        cy="22"
        rx="42"
        ry="20"
        fill="white"
        opacity="0.22"
        clipPath={paint('clip')}
      />
      <Glyph x={30} y={30} width={40} height={40} color="white" strokeWidth={1.9} />
      {tier >= 5 && <polygon points={star(84, 17, 5, 5, 1.6)} fill={from} />}
      {tier >= 9 && <polygon points={star(15, 80, 3.8, 4, 1.2)} fill={from} />}
    </svg>
  );
}
