/*
 * Composes the larger pictures of the skin from line drawings inside Figure, which takes the size
 * and the class names. State reaches a picture as a class: a starting recording adds is-lifted,
 * and a speaking assistant swaps its colour class. Parts that move sit in groups with a class of
 * their own, so the centre disc of the ceiling stays outside the ring group. The sign-in niche
 * passes a height of 1.3 * size to match its box of 140 by 182. The stylesheet is loaded by
 * chosenParts.tsx and options.tsx, not here.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Ambience } from '../shared/Ambience.tsx';
import { Drawing, type DrawingProps } from '../shared/Drawing.tsx';
import type { EmptyPage, EmptyPageInputs } from '../shared/emptyPages.tsx';
import { Figure } from '../shared/Figure.tsx';
import { paint } from '../shared/paint.ts';
import { DunhuangMedallion } from './DunhuangMedallion.tsx';

const cinnabar = paint('--dh-cinnabar');
/**
 * Colours the filled centres and the silk. The sign-in niche thins it to opacity 0.22, so the
 * flower drawn over the disc stays readable.
 */
const foil = paint('--dh-foil');

/**
 * Sets the shared look of the line figures. The caller's props are spread last, so a prop given
 * there replaces the default here, even when its value is undefined. Paths inherit these strokes
 * and set their own width, or switch the stroke off for plain filled shapes.
 */
const GoldDrawing = (drawing: DrawingProps) => (
  <Drawing
    stroke={paint('--dh-gold')}
    strokeWidth={1.5}
    strokeLinecap="round"
    strokeLinejoin="round"
    {...drawing}
  />
);

/** Draws the painted walls of a cave around the page. `dunhuang.css` contains the images. */
export const DunhuangCave = () => (
  <Ambience className="vl-dh-cave">
    <span className="is-wall-l" />
    <span className="is-wall-r" />
    <span className="is-register" />
    <span className="is-watermark" />
    <span className="is-vignette" />
  </Ambience>
);

/**
 * The size goes to both the frame and the medallion, and the two must agree or the drawing no
 * longer fits its frame. The medallion has no colour of its own and takes the text colour that
 * applies inside the figure.
 */
export const DunhuangBrandMark = ({ size = 32 }) => (
  <Figure className="dh-figure dh-figure--foil" size={size}>
    <DunhuangMedallion size={size} />
  </Figure>
);

/**
 * Partial lets a caller render the avatar without props: it then has size 28 and is silent.
 * Speaking exchanges dh-figure--foil for dh-figure--lit and dh-glow, so the two colour classes
 * never meet on one element; the drawing itself stays the same.
 */
export const DunhuangAssistantMedallion = ({
  size = 28,
  speaking = false,
}: Partial<SkinSlots['chat.assistant.avatar']>) => (
  <Figure
    className={cn('dh-figure', speaking ? 'dh-figure--lit dh-glow' : 'dh-figure--foil')}
    size={size}
  >
    <DunhuangMedallion size={size} />
  </Figure>
);

/** Draws a silk banner beside the record button. The banner lifts when a recording starts. */
export const DunhuangBannerCompanion = ({ state }: SkinSlots['record.idle.companion']) => (
  <Figure className={cn('dh-figure dh-banner', state === 'starting' && 'is-lifted')}>
    <GoldDrawing box="120 160">
      <path d="M18 156V48a42 42 0 0 1 84 0v108" strokeWidth={2} />
      <path d="M26 156V48a34 34 0 0 1 68 0v108" strokeWidth={1} opacity={0.6} />
      <path d="M44 22h32l-6 12H50Z" fill={cinnabar} stroke="none" opacity={0.85} />
      <g className="dh-banner__silk" stroke={foil}>
        <path d="M50 34h20v58l-10 10-10-10Z" strokeWidth={1.6} />
        <path d="M50 48h20M50 63h20M50 78h20" strokeWidth={1.1} opacity={0.7} />
      </g>
      <path
        className="dh-banner__tail"
        d="M60 102c-13 9-15 28 0 42 15-14 13-33 0-42Z"
        strokeWidth={1.2}
      />
    </GoldDrawing>
  </Figure>
);

/** Draws the turning ceiling of a cave, shown while a recording is processed. */
export const DunhuangCaisson = ({ size = 96 }) => (
  <Figure className="dh-figure dh-caisson" size={size}>
    <GoldDrawing box="96 96">
      <g className="dh-caisson__ring">
        <rect x="14" y="14" width="68" height="68" strokeWidth={1.6} />
        <rect
          x="24"
          y="24"
          width="48"
          height="48"
          strokeWidth={1.2}
          opacity={0.75}
          transform="rotate(45 48 48)"
        />
        <circle cx="48" cy="48" r="20" strokeWidth={1.2} strokeDasharray="2 6" />
      </g>
      <circle cx="48" cy="48" r="6" fill={foil} stroke="none" />
    </GoldDrawing>
  </Figure>
);

/** Draws an empty niche in a wall, for the sign-in page. */
export const DunhuangNiche = ({ size = 140 }) => (
  <Figure className="dh-figure" size={size} height={1.3 * size}>
    <GoldDrawing box="140 182">
      <path d="M20 176V62a50 50 0 0 1 100 0v114" strokeWidth={2.2} />
      <path d="M30 176V62a40 40 0 0 1 80 0v114" strokeWidth={1} opacity={0.6} />
      <circle cx="70" cy="73" r="26" strokeWidth={1.2} strokeDasharray="3 5" />
      <circle cx="70" cy="73" r="15" fill={foil} stroke="none" opacity={0.22} />
      <path d="M44 130q26-22 52 0-26 22-52 0ZM57 121.5c0 8 5 14.5 13 19.5 8-5 13-11.5 13-19.5M70 119c-5 6-5 15 0 22 5-7 5-16 0-22Z" />
      <path d="M34 152h72M40 159h60" strokeWidth={1.2} opacity={0.7} />
    </GoldDrawing>
  </Figure>
);

/**
 * One symbol for each page kind; the Record type makes the compiler reject a new EmptyPage without
 * an entry. The coordinates belong to the 104-unit box of DunhuangEmptyNiche and lie around its
 * middle, x 52: the long timeline lines run from 36 to 68. Width 1.3 and opacity 0.7 come from the
 * group around the symbol, so a symbol sets neither.
 */
const sketches: Record<EmptyPage, ReactNode> = {
  timeline: <path d="M36 48h32M36 60h32M36 72h18" />,
  chat: <path d="M34 38h36v26H48l-9 9v-9h-5Z" />,
  profile: (
    <>
      <circle cx="52" cy="46" r="9" />
      <path d="M36 74c2-9 8-13 16-13s14 4 16 13" />
    </>
  ),
  generic: <path d="M36 54h32M36 66h32" />,
};

/** Draws a small niche with a symbol for the page, for pages without content. */
export const DunhuangEmptyNiche = ({ page, size = 108 }: EmptyPageInputs) => (
  <Figure className="dh-figure" size={size}>
    <GoldDrawing box="104 104">
      <path d="M16 92V48a36 36 0 0 1 72 0v44" strokeWidth={1.8} />
      <path d="M22 92V48a30 30 0 0 1 60 0v44" strokeWidth={0.9} opacity={0.6} />
      <g strokeWidth={1.3} opacity={0.7}>
        {sketches[page]}
      </g>
      <path d="M10 92h84" strokeWidth={1.6} />
    </GoldDrawing>
  </Figure>
);
