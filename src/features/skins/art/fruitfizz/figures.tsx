/*
 * Draws the larger pictures of the skin, some as SVG and some as empty elements that are filled by
 * styles. The wrapped sweet is the shared piece: it has no main colour of its own, so the brand
 * mark and the avatar let it take the text colour inside their figure, and the candy case sets a
 * colour on the group around each sweet. State is passed on as a class or as an extra stripe. The
 * case has a box of 140 by 168, hence its height of 1.2 * size; another box needs another factor.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Ambience } from '../shared/Ambience.tsx';
import { Drawing, type DrawingProps } from '../shared/Drawing.tsx';
import { Figure } from '../shared/Figure.tsx';
import { paint } from '../shared/paint.ts';

/**
 * Colours the straw in the soda glass and the sweet on the lower shelf of the case.
 */
const lime = paint('--fz-lime');
const mango = paint('--fz-mango');
const syrup = paint('--fz-syrup');
const watermelon = paint('--fz-watermelon');

/**
 * The remaining drawing props travel through place, which lets CandyCase nest a sweet at x and y
 * inside its own drawing. size and box come after the spread, so they can't be replaced that way.
 * In the case, sweets of size 30 at x 36 and 74 cover 36 to 66 and 74 to 104, evenly about the
 * middle at 70, and the single one at 55 is centred there too.
 */
interface WrappedSweetProps extends DrawingProps {
  /**
   * Adds a middle stripe, from y 10.5 to 21.5, between the two at x 13 and 19. The three belong to
   * one path, so they share stroke and colour.
   */
  lit?: boolean;
}

/** Draws a wrapped sweet in the colour of the surrounding text. */
const WrappedSweet = ({ size = 32, lit = false, ...place }: WrappedSweetProps) => (
  <Drawing {...place} size={size} box="32 32">
    <path
      d="M10 16 2.2 8.8c1.7 4.8 1.7 9.6 0 14.4ZM22 16l7.8-7.2c-1.7 4.8-1.7 9.6 0 14.4Z"
      fill="currentColor"
      opacity={0.55}
    />
    <circle cx="16" cy="16" r="8" fill="currentColor" />
    <path
      d={`M13 11.5v9M19 11.5v9${lit ? 'M16 10.5v11' : ''}`}
      stroke={paint('--fz-glass-hi', 0.9)}
      strokeWidth={1.6}
      strokeLinecap="round"
    />
  </Drawing>
);

/**
 * Frame and sweet get the same size, so they stay in step. lit is not passed, so the mark keeps
 * two stripes.
 */
export const FruitfizzBrandMark = ({ size = 32 }) => (
  <Figure className="fz-figure fz-figure--melon" size={size}>
    <WrappedSweet size={size} />
  </Figure>
);

/**
 * The props are optional, so the avatar also renders without them, at size 28 and silent. Speaking
 * shows twice, as the class fz-pop on the figure and as the third stripe of the sweet; the colour
 * class stays in both cases.
 */
export const FruitfizzAssistantAvatar = ({
  size = 28,
  speaking = false,
}: Partial<SkinSlots['chat.assistant.avatar']>) => (
  <Figure className={cn('fz-figure fz-figure--berry', speaking && 'fz-pop')} size={size}>
    <WrappedSweet size={size} lit={speaking} />
  </Figure>
);

/** Draws a glass of soda beside the record button. The bubbles rise faster when a recording starts. */
export const SodaGlass = ({ state }: SkinSlots['record.idle.companion']) => (
  <Figure className={cn('fz-figure fz-glass', state === 'starting' && 'is-fizzing')}>
    <Drawing box="120 160" stroke={syrup} strokeLinejoin="round">
      <path
        d="M24 46h72l-8 96a11 11 0 0 1-11 10H43a11 11 0 0 1-11-10Z"
        fill={paint('--fz-fizz', 0.22)}
        strokeWidth={2.4}
      />
      <path
        d="M28.5 84c11-6 21 5 32 0s20-3 31 0l-5 57a9 9 0 0 1-9 8H42.5a9 9 0 0 1-9-8Z"
        fill={paint('--fz-watermelon', 0.55)}
        stroke="none"
      />
      <path d="M56 136 76 24l17-11" stroke={lime} strokeWidth={7} strokeLinecap="round" />
      <path d="M82 40a18.4 18.4 0 0 1 26 26Z" fill={mango} strokeWidth={1.6} />
      <g className="fz-glass__bubbles" fill={paint('--fz-fizz', 0.75)} stroke="none">
        <circle cx="46" cy="136" r="4" />
        <circle cx="74" cy="124" r="3" />
        <circle cx="44" cy="112" r="2.4" />
        <circle cx="78" cy="98" r="3.4" />
      </g>
    </Drawing>
  </Figure>
);

/** Draws a turning lollipop, shown while a recording is processed. */
export const Lollipop = ({ size = 96 }) => (
  <Figure className="fz-figure fz-lolly" size={size}>
    <Drawing box="96 96" strokeLinecap="round">
      <g className="fz-lolly__swirl">
        <circle
          cx="48"
          cy="34"
          r="26"
          fill={paint('--fz-lychee')}
          stroke={syrup}
          strokeWidth={2.4}
        />
        <path
          d="M48 34a4 4 0 0 1-8 0 8 8 0 0 1 16 0 12 12 0 0 1-24 0 16 16 0 0 1 32 0 20 20 0 0 1-20 20"
          stroke={watermelon}
          strokeWidth={5}
        />
      </g>
      <path d="M48 64v27" stroke={syrup} strokeWidth={5} />
    </Drawing>
  </Figure>
);

/** Draws a display case with sweets, for the sign-in page. */
export const CandyCase = ({ size = 140 }) => (
  <Figure className="fz-figure" size={size} height={1.2 * size}>
    <Drawing box="140 168" stroke={syrup}>
      <rect
        x="8"
        y="8"
        width="124"
        height="138"
        rx="14"
        fill={paint('--fz-fizz', 0.16)}
        strokeWidth={2.6}
      />
      <g stroke="none">
        <g fill="rgb(var(--fz-frost) / var(--fz-frost-a))">
          <rect x="19" y="19" width="102" height="54" rx="9" />
          <rect x="19" y="81" width="102" height="54" rx="9" />
        </g>
        <g style={{ color: watermelon }}>
          <WrappedSweet size={30} x={36} y={32} />
        </g>
        <g style={{ color: mango }}>
          <WrappedSweet size={30} x={74} y={32} />
        </g>
        <g style={{ color: lime }}>
          <WrappedSweet size={30} x={55} y={94} />
        </g>
      </g>
      <path d="M32 149v14M108 149v14" strokeWidth={5} strokeLinecap="round" />
    </Drawing>
  </Figure>
);

/** Shows a picture of sweets, for pages without content. `fruitfizz.css` contains the image. */
export const EmptySweets = ({ size = 96 }) => (
  <span className="vl-fz-empty" style={{ width: size, height: 0.75 * size }} aria-hidden />
);

/**
 * Each name is a React key and a class suffix: 'kiwi' gives is-kiwi. So the names must be unique,
 * and renaming one changes the class that the styles have to match. The order here is also the
 * order of the elements in the page.
 */
const fruits = [
  'watermelon',
  'lemon',
  'kiwi',
  'strawberry',
  'blueberry',
  'cherry',
  'lime',
  'grape',
  'pineapple',
  'passion',
];
/**
 * Column 'a' gives is-col-a. The columns are mapped after the fruits and so come later in the
 * page. React compares keys within each array, so a column and a fruit could not clash.
 */
const columns = ['a', 'b', 'c'];

/** Draws fruit and rising bubbles behind the page. */
export const FruitAmbience = () => (
  <Ambience className="vl-fz-amb">
    {fruits.map((fruit) => (
      <span key={fruit} className={`vl-fz-amb__fruit is-${fruit}`} />
    ))}
    {columns.map((column) => (
      <span key={column} className={`vl-fz-amb__bubbles is-col-${column}`} />
    ))}
  </Ambience>
);
