/*
 * Draws the larger pink pictures: companions, loader, sign, avatar, brand mark and empty page.
 * Where a drawing sits in a `Figure`, the wrapper takes the size and the SVG fills it; the brand
 * mark and the empty rings have no wrapper and pass their size to `Drawing`. `Drawing` sets `fill`
 * to none, so a shape that should be solid must name its own fill. Moving or glowing parts carry
 * class names for the styles.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Figure } from '../shared/Figure.tsx';
import { paint } from '../shared/paint.ts';

const accent = paint('--vl-accent');
const teal = paint('--vl-blue');
/**
 * Spread on `Drawing`, so the shapes inside inherit these values. A shape that needs a thinner or
 * thicker line sets its own `strokeWidth`, which wins over the inherited one.
 */
const neon = { strokeWidth: 3.4, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** Draws a neon sound wave beside the record button. A second wave lights up when a recording starts. */
export const NeonWaveCompanion = ({ state }: SkinSlots['record.idle.companion']) => {
  // Only the starting state lights the second wave. Its opacity then rises from 0.35 to 0.95, and
  // `is-lit` lets the styles react too.
  const isLit = state === 'starting';
  // Each wave consists of three arcs that are 28 units wide, so it runs from 18 to 18 + 3 × 28 =
  // 102. The two circles sit on these ends and must move with them.
  return (
    <Figure className={cn('pk-figure pk-neon', isLit && 'is-lit')}>
      <Drawing box="120 160" {...neon}>
        <path d="M18 80c9.3-33 18.7-33 28 0s18.7 33 28 0 18.7-33 28 0" stroke={accent} />
        <path
          d="M18 108c9.3-20 18.7-20 28 0s18.7 20 28 0 18.7-20 28 0"
          stroke={teal}
          strokeWidth={2.4}
          opacity={isLit ? 0.95 : 0.35}
        />
        <circle cx="18" cy="80" r="3.4" fill={accent} />
        <circle cx="102" cy="80" r="3.4" fill={accent} />
      </Drawing>
    </Figure>
  );
};

/**
 * `pathLength` of 1 makes the dash lengths fractions of the circle: 0.3 is drawn and 0.7 is left
 * open. Together they make exactly one turn, so a single arc appears whatever the radius is. The
 * faint circle with the same radius shows the track below it.
 */
export const PinkRingLoader = ({ size = 96 }) => (
  <Figure className="pk-figure pk-ring" size={size}>
    <Drawing box="96 96" {...neon}>
      <circle cx="48" cy="48" r="32" stroke={accent} strokeOpacity={0.25} />
      <circle
        className="pk-ring__arc"
        cx="48"
        cy="48"
        r="32"
        stroke={accent}
        pathLength={1}
        strokeDasharray="0.3 0.7"
      />
      <circle cx="48" cy="48" r="18" stroke={teal} strokeWidth={2.2} opacity={0.4} />
    </Drawing>
  </Figure>
);

/** Draws a neon sign for the sign-in page. */
export const NeonSign = ({ size = 140 }) => (
  <Figure className="pk-figure pk-sign" size={size}>
    <Drawing box="140 140" {...neon}>
      <g stroke={teal}>
        <rect
          x="10"
          y="18"
          width="120"
          height="94"
          rx="18"
          fill={paint('--vl-panel', 0.55)}
          strokeWidth={1.6}
          strokeOpacity={0.5}
        />
        <path d="M52 112h36M70 112v14" strokeWidth={2.6} />
      </g>
      <path className="pk-sign__letter" d="m46 42 24 48 24-48" stroke={accent} strokeWidth={5} />
    </Drawing>
  </Figure>
);

/** Draws the assistant as a ring whose centre lights up while the assistant speaks. */
export const PinkAssistantAvatar = ({
  size = 28,
  speaking,
}: SkinSlots['chat.assistant.avatar']) => (
  <Figure className={cn('pk-figure', speaking && 'pk-pulse')} size={size}>
    <Drawing box="28 28">
      <circle cx="14" cy="14" r="12" stroke={accent} strokeWidth={3} />
      <circle cx="14" cy="14" r="5" fill={speaking ? accent : paint('--vl-ink', 0.25)} />
    </Drawing>
  </Figure>
);

/** Draws the brand mark as a sound wave on a bright tile. */
export const PinkBrandMark = ({ size = 32 }) => {
  // The id may occur twice on a page, because brand marks of the same size have equal gradients.
  const gradient = `pk-mark-${size}`;
  // Gradient coordinates refer to the box of the filled shape by default, so 1 for both `x2` and
  // `y2` ends the gradient in the bottom right corner.
  return (
    <Drawing size={size} box="32 32">
      <linearGradient id={gradient} x2="1" y2="1">
        <stop stopColor={accent} />
        <stop offset="0.55" stopColor={paint('--vl-accent', 0.72)} />
        <stop offset="1" stopColor={teal} />
      </linearGradient>
      <rect width="32" height="32" rx="8" fill={`url(#${gradient})`} />
      <path
        d="M8.5 14.5v3M13.5 10.5v11M18.5 12.5v7M23.5 15.5v1"
        stroke="#fff"
        strokeWidth={3}
        strokeLinecap="round"
        opacity={0.94}
      />
    </Drawing>
  );
};

/**
 * The middle ring is about 151 units long, so its dash pattern of 10 units repeats about 15 times
 * and closes almost evenly. Another radius may leave a visible seam.
 */
export const PinkEmptyRings = ({ size = 96 }) => (
  <Drawing size={size} box="96 96" strokeWidth={2}>
    <circle cx="48" cy="48" r="34" stroke={paint('--vl-accent', 0.34)} />
    <circle cx="48" cy="48" r="24" stroke={paint('--vl-blue', 0.36)} strokeDasharray="5 5" />
    <circle cx="48" cy="48" r="6" fill={paint('--vl-accent', 0.5)} />
  </Drawing>
);
