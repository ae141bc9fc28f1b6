/*
 * Draws the larger pictures of the country skin, mostly as inline SVG in a fixed coordinate box
 * that scales with the size prop. The kitten is the exception: it is an empty span whose looks
 * come entirely from its CSS classes. State props choose classes and colours, and no component
 * here keeps state of its own. Within a drawing the order of elements matters, because later
 * shapes cover earlier ones.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../../shared/Drawing.tsx';
import { Figure } from '../../shared/Figure.tsx';
import { paint } from '../../shared/paint.ts';
import { Petals } from './Petals.tsx';

/**
 * These colours are computed once at module load and shared by the figures. Where a figure needs a
 * fainter tone it calls paint again with a second argument, as the hill in the window does with
 * 0.4.
 */
const rose = paint('--vl-accent');
const mint = paint('--cs-mint');
const butter = paint('--cs-butter');
/**
 * Outlines the window and the flower pot. The window rectangle appears twice, first as a fill and
 * later as an outline, so that the hill painted in between does not cover the inner half of the
 * line.
 */
const line = paint('--cs-line-soft');

/** Draws a kitten beside the record button. The kitten wakes up when a recording starts. */
export const KittenCompanion = ({ state }: SkinSlots['record.idle.companion']) => (
  <span className={cn('cs-figure cs-kitty', state === 'starting' && 'is-awake')} aria-hidden />
);

/**
 * Steps of 360 / 5 = 72 degrees. A blossom at 48, 18 lies 30 above the centre at 48, 48, which
 * puts it on the ring of radius 30. Its leaf turns a further 36 degrees and lands halfway to the
 * next blossom. The angles also serve as React keys, so they must stay unique.
 */
const fifths = [0, 72, 144, 216, 288];

/** Draws a turning wreath of blossoms, shown while a recording is processed. */
export const CountryWreath = ({ size = 96 }) => (
  <Figure className="cs-figure cs-wreath" size={size}>
    <Drawing box="96 96">
      <g className="cs-wreath__ring">
        <circle
          cx="48"
          cy="48"
          r="30"
          stroke={mint}
          strokeWidth={2.4}
          strokeDasharray="4 6"
          strokeLinecap="round"
        />
        {fifths.map((turn) => (
          <g key={turn} transform={`rotate(${turn} 48 48)`}>
            <circle cx="48" cy="18" r="5.4" fill={rose} />
            <circle cx="48" cy="18" r="2" fill={butter} />
            <path d="M48 14q7 6 0 12-7-6 0-12Z" fill={mint} transform="rotate(36 48 48)" />
          </g>
        ))}
      </g>
    </Drawing>
  </Figure>
);

/** Draws a window with a plant, for the sign-in page. */
export const CountryWindow = ({ size = 140 }) => (
  <Figure className="cs-figure" size={size} height={1.15 * size}>
    <Drawing box="140 160">
      <rect x="20" y="10" width="100" height="118" rx="14" fill={paint('--vl-panel')} />
      <path
        d="M20 92c16-14 32-14 50-3s34 9 50-5v30a14 14 0 0 1-14 14H34a14 14 0 0 1-14-14Z"
        fill={paint('--cs-mint', 0.4)}
      />
      <g stroke={line} strokeWidth={2.4}>
        <path d="M70 10v118M20 66h100" />
        <rect x="20" y="10" width="100" height="118" rx="14" />
      </g>
      <rect x="10" y="128" width="120" height="10" rx="5" fill={paint('--cs-lavender', 0.55)} />
      <g stroke={mint} strokeWidth={1.6} strokeLinecap="round" strokeLinejoin="round">
        <path d="M92 102c1-12-1-20 0-32" />
        <path
          d="M92 92c-2-9-9-12-17-11 1 8 8 12 17 11ZM92 84c1-9 8-13 16-12 0 8-7 13-16 12Z"
          fill={mint}
        />
      </g>
      <circle cx="92" cy="66" r="5" fill={rose} />
      <path
        d="M76 102h32l-5 26H81Z"
        fill={paint('--vl-accent', 0.75)}
        stroke={line}
        strokeWidth={2}
        strokeLinejoin="round"
      />
    </Drawing>
  </Figure>
);

/** Draws the assistant as a flower that sways while the assistant speaks. */
export const CountryAssistantAvatar = ({
  size = 28,
  speaking,
}: SkinSlots['chat.assistant.avatar']) => (
  <Figure className={cn('cs-figure', speaking && 'cs-sway')} size={size}>
    <Drawing box="28 28">
      <Petals x={14} y={14} size={[4, 6]} reach={7} opacity={0.85} />
      <circle cx="14" cy="14" r="4" fill={speaking ? butter : paint('--cs-lavender')} />
    </Drawing>
  </Figure>
);

/** Draws the brand mark as a sound wave with a leaf. */
export const CountryBrandMark = ({ size = 32 }) => (
  <Drawing size={size} box="32 32">
    <circle
      cx="16"
      cy="16"
      r="14.4"
      fill={paint('--vl-accent-soft')}
      stroke={rose}
      strokeWidth={1.6}
    />
    <g fill={paint('--vl-accent-dark')}>
      <rect x="8.5" y="13" width="3" height="6" rx="1.5" />
      <rect x="14.5" y="9" width="3" height="14" rx="1.5" />
      <rect x="20.5" y="12" width="3" height="8" rx="1.5" />
    </g>
    <path d="M21 9.5C21 4.5 24.5 2 30 2c.2 5.5-3 8.5-9 7.5Z" fill={mint} />
  </Drawing>
);

/**
 * Each petal is drawn upright and then turned around the flower's centre at 48, 34. Its open ends
 * lie about 6.7 from that centre, just outside the circle of radius 6.5. Starting at 45 degrees
 * leaves the direction straight down free, so the stem runs between the two lower petals.
 */
export const CountryEmptyFlower = ({ size = 96 }) => (
  <Drawing
    size={size}
    box="96 96"
    stroke={paint('--vl-accent', 0.6)}
    strokeWidth={2}
    strokeLinecap="round"
  >
    <circle cx="48" cy="34" r="6.5" />
    {[45, 135, 225, 315].map((turn) => (
      <path
        key={turn}
        d="M45.5 27.8C35 20 38 6 48 6s13 14 2.5 21.8"
        transform={`rotate(${turn} 48 34)`}
      />
    ))}
    <path d="M48 42c1 16-1 30 0 46M48 76c-3-9-9-13-18-13M48 70c3-8 9-12 17-12" />
  </Drawing>
);
