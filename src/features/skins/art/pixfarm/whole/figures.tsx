/*
 * Draws the farm pictures as flat rectangles and stepped shapes on a small grid, with whole
 * numbers as coordinates. Most go through `PixelDrawing` inside a `Figure`, which sets the size;
 * the background uses `Ambience` and plain spans that the styles fill. Shapes are painted in the
 * order they are written, so a base comes first and its highlights, edges and details follow. The
 * empty board is the one figure with its own height: its box is 32 by 16, so it passes half the
 * width to keep the proportions.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Ambience } from '../../shared/Ambience.tsx';
import { Drawing, type DrawingProps } from '../../shared/Drawing.tsx';
import { Figure } from '../../shared/Figure.tsx';
import { paint } from '../../shared/paint.ts';

/**
 * These names refer to CSS variables, so the browser looks up the colours where a drawing is
 * shown. Shapes that should follow the accent of the theme use `paint` instead.
 */
const berry = 'var(--pixfarm-berry)';
const gold = 'var(--pixfarm-gold)';
const grass = 'var(--pixfarm-grass)';
const grassDark = 'var(--pixfarm-grass-dark)';
const honey = 'var(--pixfarm-honey)';
const paper = 'var(--pixfarm-paper)';
const paperDeep = 'var(--pixfarm-paper-deep)';
const water = 'var(--pixfarm-water)';
const wood = 'var(--pixfarm-wood)';
const woodDark = 'var(--pixfarm-wood-dark)';
const woodMid = 'var(--pixfarm-wood-mid)';

/**
 * The shapes inside inherit `crispEdges`, which asks the browser for hard edges instead of
 * smoothed ones. The inputs are spread last, so a caller can override it. Without a `box`, the
 * grid is the 24 by 24 of `Drawing`, as for the bucket. At a size of 32, one unit of a 16 by 16
 * box covers two pixels.
 */
const PixelDrawing = (inputs: DrawingProps) => <Drawing shapeRendering="crispEdges" {...inputs} />;

/** Draws a sprout beside the record button. The sprout ripens when a recording starts. */
export function PixfarmSprout({ state }: SkinSlots['record.idle.companion']) {
  // Ripening happens in the starting state alone. Both parts of the fruit change to the berry
  // colour, and a gold highlight is added.
  const isRipe = state === 'starting';
  // The parts must meet exactly: the fruit covers 5 to 9, the stem 9 to 28, and the soil begins at
  // 28. The highlight lies inside the fruit, so it has to stay after it, or the fruit would cover
  // it.
  return (
    <Figure className="pf-figure pf-crop">
      <PixelDrawing box="24 32">
        <path d="M2 28h20v2H2Z" fill={woodMid} />
        <path d="M1 30h22v2H1Z" fill={woodDark} />
        <path d="M11 9h2v19h-2Z" fill={grassDark} />
        <path d="M5 15h4v1h1v1h1v2H9v-1H7v-1H5ZM19 20h-4v1h-1v1h-1v2h2v-1h2v-1h2Z" fill={grass} />
        <path d="M9 5h6v4H9Z" fill={isRipe ? berry : grass} />
        <path d="M10 3h4v2h-4Z" fill={isRipe ? berry : grassDark} />
        {isRipe && <path d="M10 5h2v1h-2Z" fill={gold} />}
      </PixelDrawing>
    </Figure>
  );
}

/** Draws a bucket that pours water, shown while a recording is processed. */
export const PixfarmBucket = ({ size = 96 }) => (
  <Figure className="pf-figure pf-bucket" size={size}>
    <PixelDrawing>
      <g className="pf-bucket__body">
        <path d="M5 3h14v1H5ZM5 4h1v4H5ZM18 4h1v4h-1Z" fill={woodDark} />
        <path d="M5 9h14v7h-1v1H6v-1H5Z" fill={wood} />
        <path d="M5 9h14v2H5Z" fill={water} />
        <path d="M4 8h16v1H4ZM6 16h12v2H6Z" fill={woodDark} />
      </g>
      <path className="pf-bucket__drops" d="M9 19h1v2H9ZM14 20h1v2h-1Z" fill={water} />
    </PixelDrawing>
  </Figure>
);

/** Draws a signboard in a field, for the sign-in page. */
export const PixfarmSignboard = ({ size = 140 }) => (
  <Figure className="pf-figure" size={size}>
    <PixelDrawing box="32 32">
      <path d="M0 26h32v6H0Z" fill={grass} />
      <path d="M0 26h32v1H0Z" fill={grassDark} />
      <path d="M15 18h3v10h-3Z" fill={woodMid} />
      <path d="M4 6h24v12H4Z" fill={wood} />
      <path d="M4 6h24v1H4Z" fill={gold} />
      <path d="M4 17h24v1H4Z" fill={woodDark} />
      <path d="M8 10h16v1H8ZM8 13h10v1H8Z" fill={paper} />
      <path d="M5 27h3v3H5Z" fill={berry} />
      <path d="M25 28h2v2h-2Z" fill={gold} />
    </PixelDrawing>
  </Figure>
);

/** Draws the assistant as a seed that sprouts while the assistant speaks. */
export const PixfarmSeedAvatar = ({ size = 28, speaking }: SkinSlots['chat.assistant.avatar']) => (
  <Figure className="pf-figure" size={size}>
    <PixelDrawing box="16 16">
      <path d="M0 0h16v16H0Z" fill={paperDeep} />
      <path d="M1 1h14v14H1Z" fill={paper} />
      {speaking ? (
        <>
          <path d="M7 6h2v8H7Z" fill={grassDark} />
          <path d="M3 4h3v1h1v2H5V6H3ZM13 3h-3v1H9v2h2V5h2Z" fill={grass} />
        </>
      ) : (
        <>
          <path d="M6 6h4v4H6Z" fill={woodMid} />
          <path d="M6 6h4v1H6Z" fill={woodDark} />
        </>
      )}
    </PixelDrawing>
  </Figure>
);

/** Draws the brand mark as a microphone on a honey-coloured tile. */
export const PixfarmBrandMark = ({ size = 32 }) => (
  <Figure className="pf-figure" size={size}>
    <PixelDrawing box="16 16">
      <path d="M0 0h16v16H0Z" fill={woodDark} />
      <path d="M2 2h12v12H2Z" fill={honey} />
      <path d="M7 3h2v5H7Z" fill={paint('--vl-accent')} />
      <path d="M5 6h1v3h4V6h1v4H9v3H7v-3H5Z" fill={woodDark} />
    </PixelDrawing>
  </Figure>
);

/** Draws an empty noticeboard, for pages without content. */
export const PixfarmEmptyBoard = ({ size = 96 }) => (
  <Figure className="pf-figure" size={size} height={size / 2}>
    <PixelDrawing box="32 16">
      <path d="M0 0h32v16H0Z" fill={woodDark} />
      <path d="M2 2h28v12H2Z" fill={honey} />
      <path d="M6 8h20v1H6ZM6 11h20v1H6Z" fill={paperDeep} />
      <path d="M8 4h2v2H8ZM22 4h2v2h-2Z" fill={paint('--vl-accent', 0.5)} />
    </PixelDrawing>
  </Figure>
);

/** Draws grass behind the page, darker towards the edges. */
export const PixfarmAmbience = () => (
  <Ambience className="vl-pf-amb">
    <span className="is-turf" />
    <span className="is-vignette" />
  </Ambience>
);
