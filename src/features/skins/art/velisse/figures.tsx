/*
 * Draws the larger ornaments of the skin, each inside a holder that takes the CSS classes.
 * Tendril, wreath, arch and empty frame share one gold pen and switch single groups to ink.
 * Coordinates stay in the units of each drawing's box, whatever size the caller asks for. Repeated
 * parts are written once and rotated: the wreath's ellipse at 48 14 lies 34 units from the centre
 * 48 48, so all its copies sit on the dashed circle of radius 34. State reaches the styles as a
 * class, such as `is-open` or `ve-spin`.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Ambience } from '../shared/Ambience.tsx';
import { Drawing, type DrawingProps } from '../shared/Drawing.tsx';
import type { EmptyPage, EmptyPageInputs } from '../shared/emptyPages.tsx';
import { Figure } from '../shared/Figure.tsx';
import { paint } from '../shared/paint.ts';
import { VelisseRosette } from './VelisseRosette.tsx';

/**
 * Gives `rgb(var(--ve-gold))`, so the variable must hold bare colour channels, not a complete
 * colour.
 */
const gold = paint('--ve-gold');
const ink = paint('--ve-ink');

/**
 * The spread comes last, so a caller can replace each stroke setting, and the children arrive
 * through it too. Shapes inside inherit the gold stroke, which is why the filled dots set
 * `stroke="none"` to keep their radius.
 */
const GoldDrawing = (drawing: DrawingProps) => (
  <Drawing
    stroke={gold}
    strokeWidth={1.5}
    strokeLinecap="round"
    strokeLinejoin="round"
    {...drawing}
  />
);

/** Draws vines, a crown and a rosette around the page. `velisse.css` contains the images. */
export const VelisseAmbience = () => (
  <Ambience className="vl-ve-amb">
    <span className="is-crown" />
    <span className="is-vine-l" />
    <span className="is-vine-r" />
    <span className="is-seal" />
  </Ambience>
);

/**
 * The rosette strokes with `currentColor`, so its colour comes from the CSS around it and not from
 * `gold`.
 */
export const VelisseBrandMark = ({ size = 32 }) => (
  <Figure className="ve-figure ve-figure--gold" size={size}>
    <VelisseRosette size={size} />
  </Figure>
);

/**
 * The inputs are partial, so the rosette can also be drawn without a chat: it then rests at size
 * 28.
 */
export const VelisseAssistantRosette = ({
  size = 28,
  speaking = false,
}: Partial<SkinSlots['chat.assistant.avatar']>) => (
  <Figure className={cn('ve-figure ve-figure--gold', speaking && 've-spin')} size={size}>
    <VelisseRosette size={size} petals={6} />
  </Figure>
);

/** Draws a tendril beside the record button. The bud opens when a recording starts. */
export const VelisseTendrilCompanion = ({ state }: SkinSlots['record.idle.companion']) => (
  <Figure className={cn('ve-figure ve-tendril', state === 'starting' && 'is-open')}>
    <GoldDrawing box="120 160">
      <path d="M60 4C34 24 32 50 60 60s26 32 0 48" strokeWidth={2} />
      <g stroke={ink}>
        <path d="M42 32C30 20 17 21 8 29c8 11 23 13 34 3ZM42 32c-9-3-17-4-25-3" />
        <path d="M76 82c12-12 25-11 34-3-8 11-23 13-34 3ZM76 82c9-3 17-4 25-3" />
        <path d="M47 54c-9-6-18-4-23 3 7 6 17 5 23-3ZM47 54c-6 0-11 1-16 3" opacity={0.72} />
      </g>
      <g className="ve-tendril__bud">
        {[-60, 0, 60].map((degrees) => (
          <g key={degrees} transform={`rotate(${degrees} 60 134)`}>
            <path className="ve-tendril__petal" d="M60 134c-8-9-7-18 0-26 7 8 8 17 0 26Z" />
          </g>
        ))}
        <circle cx="60" cy="134" r="3" fill={gold} stroke="none" />
      </g>
    </GoldDrawing>
  </Figure>
);

/** Draws a turning wreath, shown while a recording is processed. */
export const VelisseWreath = ({ size = 96 }) => (
  <Figure className="ve-figure ve-wreath" size={size}>
    <GoldDrawing box="96 96">
      <g className="ve-wreath__ring">
        <circle cx="48" cy="48" r="34" strokeDasharray="3 7" />
        <circle cx="48" cy="48" r="27" strokeWidth={1.1} opacity={0.7} />
        {[0, 60, 120, 180, 240, 300].map((degrees) => (
          <ellipse
            key={degrees}
            cx="48"
            cy="14"
            rx="4.4"
            ry="8"
            stroke={ink}
            transform={`rotate(${degrees} 48 48)`}
          />
        ))}
      </g>
      <circle cx="48" cy="48" r="4" fill={gold} stroke="none" />
    </GoldDrawing>
  </Figure>
);

/**
 * The vine on the left of the arch, in units of the 140 by 182 box. The arch draws it again with
 * `matrix(-1 0 0 1 140 0)`, which turns x into 140 - x: the stem that starts at 13 starts at 127
 * in the copy. If the box gets another width, the 140 in the matrix must change with it.
 */
const vine =
  'M13 172c8-13-8-21 0-34s-8-21 0-34c3-5 9-3 7 1-1 2-4 1-3-1M13 155c-5 0-8-3-9-7 5 0 8 2 9 7ZM13 121c-5 0-8-3-9-7 5 0 8 2 9 7Z';

/** Draws a golden portal for the sign-in page. */
export const VelisseArch = ({ size = 140 }) => (
  <Figure className="ve-figure" size={size} height={1.3 * size}>
    <GoldDrawing box="140 182">
      <path d="M22 174V60a48 48 0 0 1 96 0v114" strokeWidth={2.2} />
      <path d="M32 174V60a38 38 0 0 1 76 0v114" strokeWidth={1.1} opacity={0.7} />
      <path d="M70 30v24M55 52l15-13 15 13" stroke={ink} opacity={0.6} />
      <VelisseRosette x={54} y={80} color={gold} />
      <g stroke={ink} opacity={0.55}>
        <path d={vine} />
        <path d={vine} transform="matrix(-1 0 0 1 140 0)" />
      </g>
    </GoldDrawing>
  </Figure>
);

/**
 * Shared by two pages. The lines must stay within the inner frame, which spans 19 to 85 in both
 * directions.
 */
const lines = <path d="M34 41h36M34 52h36M34 63h20" />;
/**
 * A new `EmptyPage` fails to compile until it has an entry here. The sketches set no stroke,
 * because the group around them in `VelisseEmptyFrame` gives them ink at an opacity of 0.6.
 */
const sketches: Record<EmptyPage, ReactNode> = {
  timeline: lines,
  chat: (
    <path d="M52 33c12 0 20 7 20 16s-8 16-20 16c-3 0-5 0-8-1l-10 6 2-11c-3-3-4-6-4-10 0-9 8-16 20-16Z" />
  ),
  profile: (
    <>
      <circle cx="52" cy="43" r="10" />
      <path d="M34 72c2-9 9-13 18-13s16 4 18 13" />
    </>
  ),
  generic: lines,
};

/** Draws a framed sheet with a symbol for the page, for pages without content. */
export const VelisseEmptyFrame = ({ page, size = 108 }: EmptyPageInputs) => (
  <Figure className="ve-figure" size={size}>
    <GoldDrawing box="104 104">
      <rect x="14" y="14" width="76" height="76" fill={paint('--vl-panel')} strokeWidth={2} />
      <rect x="19" y="19" width="66" height="66" strokeWidth={0.9} opacity={0.7} />
      <g stroke={ink} opacity={0.7}>
        {[0, 90, 180, 270].map((degrees) => (
          <path
            key={degrees}
            d="M22 22c2 7 1 12-1 15 4 0 5-5 2-6M22 22c7 2 12 1 15-1 0 4-5 5-6 2"
            transform={`rotate(${degrees} 52 52)`}
          />
        ))}
      </g>
      <g stroke={ink} opacity={0.6}>
        {sketches[page]}
      </g>
    </GoldDrawing>
  </Figure>
);
