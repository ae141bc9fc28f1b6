/*
 * Composes a cat from pieces of SVG text and lists the pictures and the animation that use it.
 * `drawMascot` stacks body, head, eyes, mouth and nose on a canvas of 512 units whose middle is x
 * = 256. `moments` gives the order of the poses, and `looks` reduces it to the distinct ones. The
 * pictures and the assets of the animation both come from `looks`, and the layers find their asset
 * through `nameOf`, so the names agree.
 */
import type { Drawing } from '../drawPictures.ts';

const line = '#7a4317';
const fur = '#f6a94f';
const stripe = '#dd7f2a';
const cream = '#fff4e1';
const rose = '#f59a8b';

type Eyes = 'open' | 'half' | 'closed';
type Mouth = 'closed' | 'small' | 'medium' | 'wide';

const eye = (x: number, eyes: Eyes): string => {
  const lid = `<path d="M${x - 22} 214q22 16 44 0" fill="none" stroke-width="9"/>`;
  if (eyes === 'closed') return lid;
  const ball = `<ellipse cx="${x}" cy="208" rx="20" ry="25" fill="#43230c" stroke="none"/>
    <circle cx="${x + 7}" cy="198" r="7.5" fill="#fff" stroke="none"/>
    <circle cx="${x - 7}" cy="218" r="4" fill="#fff" opacity=".7" stroke="none"/>`;
  if (eyes === 'open') return ball;
  // A half-closed eye is a whole eye with a patch of fur over its upper part, from y = 171 down to
  // about 199. The patch must follow the ball to hide it, and the line of the lid comes last to
  // cover the lower edge of the patch.
  return `${ball}<path d="M${x - 24} 199v-28h48v28q-24-9-48 0z" fill="${fur}" stroke="none"/>
    <path d="M${x - 19} 198q19-9 38 0" fill="none" stroke-width="7"/>`;
};

/**
 * How far each mouth opens, in drawing units. Zero also tells `mouthOf` to draw the lips alone.
 */
const opened: Record<Mouth, number> = { closed: 0, small: 12, medium: 20, wide: 30 };

function mouthOf(mouth: Mouth): string {
  const lips = `<path d="M226 251q15 16 30 0q15 16 30 0" fill="none" stroke-width="7"/>`;
  const depth = opened[mouth];
  if (!depth) return lips;
  // This is half the width of the opening. For `wide`, depth 30 gives 25, so the mouth reaches
  // from x = 231 to 281 and from y = 258 down to 303. The lips are drawn last, over its upper
  // edge.
  const width = 10 + depth * 0.5;
  return `<path d="M${256 - width} 258q${width} 6 ${width * 2} 0q2 ${depth * 1.5}-${width} ${depth * 1.5}t-${width}-${depth * 1.5}z" fill="#8f3022" stroke-width="6"/>
    <ellipse cx="256" cy="${256 + depth * 1.15}" rx="${width * 0.55}" ry="${depth * 0.3}" fill="${rose}" stroke="none"/>${lips}`;
}

/**
 * Adds a copy in which x becomes 512 - x, so a stripe that starts at 144 appears again at 368.
 */
const mirrored = (half: string) => `${half}<g transform="matrix(-1 0 0 1 512 0)">${half}</g>`;

/**
 * The tail is drawn twice along the same path. The fur of width 34 lies on a line of width 50,
 * which leaves a rim of 8 on both sides. The trunk comes later and covers the root of the tail.
 */
const body = `
  <path d="M366 448c70 18 116-34 94-84-14-32-58-30-62 0" fill="none" stroke="${line}" stroke-width="50"/>
  <path d="M366 448c70 18 116-34 94-84-14-32-58-30-62 0" fill="none" stroke="${fur}" stroke-width="34"/>
  <path d="m432 437 9 16M462 397l17 5M450 349l12-13" stroke="${stripe}" stroke-width="11"/>
  <path d="M256 282c-74 0-124 62-130 134-4 44 22 68 62 68h136c40 0 66-24 62-68-6-72-56-134-130-134Z" fill="${fur}"/>
  <path d="M256 318c-42 0-62 44-62 90 0 40 26 72 62 72s62-32 62-72c0-46-20-90-62-90Z" fill="${cream}" stroke="none"/>
  ${mirrored(`<path d="M144 372l26 8M136 408l28 2" stroke="${stripe}" stroke-width="11"/>
    <path d="M216 390c2 30 4 48 2 62h-6c-26 0-42 10-42 24 0 10 10 14 26 14h34c14 0 20-8 20-20v-58" fill="${fur}"/>
    <path d="M198 476v10M218 476v10" stroke-width="6"/>`)}`;

/**
 * The ears come first, so that the shape of the head covers their lower ends.
 */
const head = `
  ${mirrored(`<path d="M118 162c-12-52-14-96-2-112 6-8 16-6 26 2 22 16 44 34 60 52Z" fill="${fur}"/>
    <path d="M134 138c-8-28-9-46-5-56 16 8 32 22 44 34Z" fill="${rose}" stroke="none"/>`)}
  <path d="M256 86c-92 0-158 50-158 118 0 64 62 98 158 98s158-34 158-98c0-68-66-118-158-118Z" fill="${fur}"/>
  <path d="M256 212c-34 0-66 22-66 48 0 24 28 38 66 38s66-14 66-38c0-26-32-48-66-48Z" fill="${cream}" stroke="none"/>
  <path d="M256 92v44M222 96l6 34M290 96l-6 34" stroke="${stripe}" stroke-width="14"/>
  ${mirrored(`<path d="M102 196l32 6M108 232l28-4" stroke="${stripe}" stroke-width="11"/>
    <ellipse cx="146" cy="244" rx="21" ry="13" fill="${rose}" opacity=".55" stroke="none"/>
    <path d="M148 262l-58 14M152 278l-50 28" stroke-width="5" opacity=".75"/>`)}`;

/**
 * The head overlaps the top of the trunk and must come after it. The eyes sit at mirrored places,
 * 184 and 328, but are drawn separately, which keeps their highlights on the same side.
 */
const drawMascot = (eyes: Eyes, mouth: Mouth): string => `
  <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">
    <g stroke="${line}" stroke-width="9" stroke-linecap="round" stroke-linejoin="round">
      ${body}
      ${head}
      ${eye(184, eyes)}
      ${eye(328, eyes)}
      ${mouthOf(mouth)}
      <path d="M244 234q12-6 24 0q-2 13-12 15q-10-2-12-15Z" fill="#c9584a" stroke-width="5"/>
    </g>
  </svg>`;

const size = 360;
const talkingFolder = 'doudou/lottie/characters/dou';
const nameOf = (mouth: Mouth, eyes: Eyes) => `mascot-talk-blink-${mouth}-${eyes}.png`;

/** The poses of the cat while it talks, in their order. At the end it blinks. */
const moments: [Mouth, Eyes][] = [
  ['closed', 'open'],
  ['small', 'open'],
  ['wide', 'open'],
  ['medium', 'open'],
  ['small', 'open'],
  ['medium', 'open'],
  ['closed', 'open'],
  ['medium', 'open'],
  ['wide', 'open'],
  ['small', 'open'],
  ['closed', 'open'],
  ['wide', 'open'],
  ['medium', 'half'],
  ['wide', 'closed'],
  ['medium', 'closed'],
  ['wide', 'half'],
  ['small', 'half'],
  ['small', 'open'],
];
/**
 * The map keeps one entry for each file name, in the order of first appearance. The 18 moments
 * need just 9 pictures.
 */
const looks = [...new Map(moments.map((look) => [nameOf(...look), look]))];

export const mascotPictures: Drawing[] = [
  ...['webp', 'png'].map((ending): Drawing => ({
    path: `doudou/mascot/dou.${ending}`,
    size: [size, size],
    svg: drawMascot('open', 'closed'),
  })),
  ...looks.map(([name, [mouth, eyes]]): Drawing => ({
    path: `${talkingFolder}/images/${name}`,
    size: [size, size],
    svg: drawMascot(eyes, mouth),
  })),
];

/** The duration of each pose in frames. There are 24 frames per second. */
const lookLasts = 3;
/**
 * Wraps a value as a Lottie property that does not change over time. Movement comes from the
 * layers alone: the second one shows from frame 3 to frame 6, and all 18 take 54 frames.
 */
const still = (k: number | number[]) => ({ a: 0, k });
/**
 * Serves as both anchor and position of a layer, so a picture of the full size covers the canvas
 * exactly.
 */
const middle = still([size / 2, size / 2, 0]);

/** An animation that shows the poses one after the other, in the Lottie format. */
export const talkingAnimation = {
  path: `${talkingFolder}/animations/talking.json`,
  content: {
    v: '5.7.0',
    nm: 'talking',
    fr: 24,
    ip: 0,
    op: moments.length * lookLasts,
    w: size,
    h: size,
    ddd: 0,
    assets: looks.map(([name]) => ({ id: name, w: size, h: size, u: 'images/', p: name, e: 0 })),
    layers: moments.map((look, index) => ({
      ddd: 0,
      ind: index + 1,
      ty: 2,
      nm: nameOf(...look),
      refId: nameOf(...look),
      sr: 1,
      ks: { o: still(100), r: still(0), p: middle, a: middle, s: still([100, 100, 100]) },
      ao: 0,
      ip: index * lookLasts,
      op: (index + 1) * lookLasts,
      st: 0,
      bm: 0,
    })),
  },
};
