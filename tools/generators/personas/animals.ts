/*
 * Draws eight animals as SVG markup and lists the colours and measurements by which a shared face,
 * body and scene are fitted to them. Positions are relative to the middle of the face, with y
 * running downwards, and many parts give only the right half, which `both` or `pair` mirrors.
 * Point lists become path data, then painted markup, and pieces joined later lie on top. The table
 * at the end holds functions, so an animal is drawn only when its key is looked up and called.
 */
import { fill, flipped, ink, limb, moved, pair, shape, stroke } from './ink.ts';
import { both, dome, oval, type Spot, through } from './lines.ts';

/**
 * The drawn parts are finished markup, not path data, so they can be joined as strings.
 * `drawPersona` paints the tail first, then the body, neck and arms, and after these `behind`,
 * `head`, the face and `front`.
 */
export interface Animal {
  coat: string;
  shade: string;
  /** The colour of the belly and the muzzle. */
  pale: string;
  /** The colours of the background by day and by night. */
  day: [sky: string, hill: string, sun: string];
  /**
   * Chosen instead of `day` when the second letter of the code is N. In both, the first colour
   * fills the disc and the second draws its rim.
   */
  night: [sky: string, hill: string, glow: string];
  /** Parts that are drawn behind the head and the body. */
  behind?: string;
  head: string;
  /** The distance of each eye from the middle of the face, and its height. `mouth` is only a height. */
  eyes: [x: number, y: number];
  mouth: number;
  /** The distance of each cheek from the middle of the face. */
  cheek: number;
  /**
   * Drawn around its own origin, because `face` moves it to 17 above the mouth. It may be empty,
   * as for the pony, whose nostrils belong to the head.
   */
  nose: string;
  tail?: string;
  /** Hair that is drawn over the forehead. */
  front?: string;
}

/**
 * Takes the points of the right ear, and `pair` adds the mirrored left one. The inner shape is
 * passed as marks, so whatever sticks out of the ear is cut off. Both copies share one clip id,
 * which works because their path is the same.
 */
const ear = (spots: Spot[], color: string, shade: string, inner: Spot[], innerColor: string) =>
  pair(shape(through(spots), { color, shade, marks: fill(through(inner), innerColor) }));

const smallNose = fill(
  through([
    [-13, 0],
    [0, -5],
    [13, 0],
    [7, 10],
    [0, 14],
    [-7, 10],
  ]),
  ink,
);

/** Draws a leopard's spot: a broken ring around a darker centre. */
function rosette(x: number, y: number, size: number, color: string, inside: string): string {
  const part = size * 1.35;
  return (
    fill(oval(x, y, size * 0.7, size * 0.6), inside) +
    stroke(
      oval(x, y, size, size * 0.86),
      size * 0.56,
      color,
      `stroke-dasharray="${part} ${size * 0.75}" transform="rotate(${x * 2 + y} ${x} ${y})"`,
    )
  );
}

function leopard(): Animal {
  const [coat, shade, pale, dark] = ['#f3bd6c', '#dd9a4b', '#fff0d9', '#7b4727'];
  const spots = [
    [-62, -78, 13],
    [-20, -92, 11],
    [24, -88, 12],
    [66, -74, 13],
    [-2, -62, 9],
    [-104, -34, 12],
    [102, -30, 12],
    [-116, 16, 10],
    [114, 20, 10],
  ]
    .map(([x, y, size]) => rosette(x!, y!, size!, dark, shade))
    .join('');
  // The head reaches from -108 to 106 and is 132 wide on each side. The 13 points of the half
  // start and end at x = 0, so `both` mirrors only the 11 between them, and the closed path has
  // 24.
  const outline = both(dome(132, 108, 106));
  // The bands on the tail are not clipped, so they have to fit its width of 30. The dark tip is a
  // circle of radius 15 around the end of the tail's path.
  return {
    coat,
    shade,
    pale,
    day: ['#bfe4d8', '#8fcdb9', '#f7f3d4'],
    night: ['#1f5560', '#17424d', '#4f8f93'],
    behind: ear(
      [
        [62, -92],
        [78, -134],
        [112, -134],
        [126, -100],
        [108, -54],
      ],
      coat,
      shade,
      [
        [82, -92],
        [90, -118],
        [108, -118],
        [112, -94],
        [100, -72],
      ],
      dark,
    ),
    head: shape(outline, {
      color: coat,
      shade,
      marks: spots + fill(oval(0, 74, 62, 44), pale),
    }),
    tail:
      limb('M-96 300Q-196 296 -196 218Q-196 176 -164 182', 30, coat) +
      stroke('M-190 250l-14 -2M-196 222l-12 0M-176 280l-8 10', 12, dark) +
      fill(oval(-164, 182, 15), dark),
    eyes: [50, 14],
    mouth: 54,
    cheek: 82,
    nose: smallNose,
  };
}

/**
 * The stripes begin outside the head, at -110 against a top of -98 and at 140 against a half width
 * of 135, and the clip trims them. The middle stripe, where x is 0, ends 10 lower than its
 * neighbours.
 */
function cat(): Animal {
  const [coat, shade, pale, dark] = ['#929bb5', '#727b98', '#fbf4ea', '#59617d'];
  const outline = both(dome(135, 98, 102));
  const stripes =
    [-26, 0, 26].map((x) => stroke(`M${x} -110L${x * 0.8} ${x ? -66 : -56}`, 13, dark)).join('') +
    pair(stroke('M140 2L104 8M138 34L106 34', 11, dark));
  return {
    coat,
    shade,
    pale,
    day: ['#fbe2a4', '#f3c873', '#fff6da'],
    night: ['#4d3869', '#3b2a54', '#8b6aa8'],
    behind: ear(
      [
        [38, -84],
        [84, -158, 'sharp'],
        [122, -36],
      ],
      coat,
      shade,
      [
        [60, -84],
        [86, -130, 'sharp'],
        [110, -50],
      ],
      '#f0a9a4',
    ),
    head: shape(outline, {
      color: coat,
      shade,
      marks:
        stripes +
        fill(
          both([
            [0, 10],
            [20, 34],
            [60, 56],
            [62, 90],
            [0, 116],
          ]),
          pale,
        ),
    }),
    tail:
      limb('M-96 300Q-190 300 -186 226Q-182 186 -210 172', 28, coat) +
      stroke('M-174 262l-20 6M-176 226l-20 0', 11, dark),
    eyes: [54, 12],
    mouth: 52,
    cheek: 86,
    nose: fill(
      through([
        [-10, 0],
        [0, -4],
        [10, 0],
        [0, 11],
      ]),
      '#e58d8a',
    ),
  };
}

function fox(): Animal {
  const [coat, shade, pale, dark] = ['#f0824a', '#d3642f', '#fff3e4', '#4a2f3a'];
  // With `until` at 6, `dome` stops at its widest point, (128, 0), and the points after it
  // continue the half down to the chin. The two sharp ones are tufts on the cheek.
  const outline = both([
    ...dome(128, 100, 100, 6),
    [158, 44, 'sharp'],
    [122, 62],
    [126, 86, 'sharp'],
    [72, 94],
    [28, 116],
    [0, 122],
  ]);
  // Reaches past the outline, to 170 against 158 at the side and to 140 against 122 at the chin,
  // so that the pale fur runs up to the edge of the head.
  const cheek: Spot[] = [
    [0, 44],
    [20, 34],
    [58, 40],
    [98, 22],
    [170, 34],
    [130, 110],
    [0, 140],
  ];
  // The inner ear shape covers the top of the ear and rises above it, to -190 against -172, so the
  // clip turns it into a dark tip. On the tail, the zigzag is the lower border of the pale tip.
  return {
    coat,
    shade,
    pale,
    day: ['#bfdff2', '#8cc0dd', '#f4f6e4'],
    night: ['#28436f', '#1d3358', '#5f83b5'],
    behind: ear(
      [
        [34, -84],
        [92, -172, 'sharp'],
        [122, -40],
      ],
      coat,
      shade,
      [
        [54, -150],
        [92, -190],
        [130, -130],
        [104, -116],
        [70, -124],
      ],
      dark,
    ),
    head: shape(outline, { color: coat, shade, marks: fill(both(cheek), pale) }),
    tail: shape(
      through([
        [-80, 320],
        [-150, 310],
        [-204, 262],
        [-208, 204],
        [-178, 158, 'sharp'],
        [-142, 198],
        [-128, 250],
        [-84, 270],
      ]),
      {
        color: coat,
        shade,
        marks: fill('M-230 214L-190 226L-172 206L-150 220L-110 190V120H-240Z', pale),
      },
    ),
    eyes: [52, 12],
    mouth: 66,
    cheek: 84,
    nose: smallNose,
  };
}

function fawn(): Animal {
  const [coat, shade, pale] = ['#cf9266', '#b07449', '#fdf0df'];
  const outline = both([
    [0, -110],
    [54, -102],
    [96, -56],
    [106, 2],
    [88, 56],
    [54, 94],
    [0, 112],
  ]);
  const dots = [
    [-44, -76],
    [-16, -90],
    [18, -88],
    [46, -74],
    [0, -66],
    [-26, -56],
    [28, -54],
  ];
  // Without a tail, `drawPersona` puts an empty string in its place. The cheeks are closer in than
  // on the wider heads, at 66.
  return {
    coat,
    shade,
    pale,
    day: ['#d5e6b8', '#a9c987', '#fbf5d6'],
    night: ['#2d5548', '#214237', '#6f9f80'],
    behind:
      ear(
        [
          [76, -70],
          [130, -112],
          [178, -96],
          [160, -48],
          [96, -22],
        ],
        coat,
        shade,
        [
          [96, -60],
          [132, -92],
          [160, -86],
          [144, -56],
          [104, -40],
        ],
        '#f2b8a2',
      ) +
      pair(
        shape(
          through([
            [24, -100],
            [28, -124],
            [42, -138],
            [54, -126],
            [56, -92],
          ]),
          { color: '#e3b98e', shade: '#c4926a' },
        ),
      ),
    head: shape(outline, {
      color: coat,
      shade,
      marks:
        dots.map(([x, y]) => fill(oval(x!, y!, 7, 8), pale)).join('') +
        fill(oval(0, 82, 54, 46), pale),
    }),
    eyes: [52, 12],
    mouth: 66,
    cheek: 66,
    nose: smallNose,
  };
}

function lion(): Animal {
  const [coat, shade, pale, mane] = ['#f7c873', '#e3a64f', '#fff1da', '#d8713a'];
  // The first of the 13 ovals is at the bottom, (0, 116), because y runs downwards. This start
  // keeps the odd number symmetrical: at the top, two ovals at (-29, -105) and (29, -105) flank
  // the middle. Neighbouring centres are less than 60 apart and the ovals 86 wide, so the ring has
  // no gaps.
  const petals = Array.from({ length: 13 }, (_, index) => {
    const angle = (index / 13) * 2 * Math.PI + Math.PI / 2;
    return oval(Math.round(122 * Math.cos(angle)), Math.round(112 * Math.sin(angle)) + 4, 43, 41);
  });
  const outline = both(dome(117, 100, 100));
  // The plain oval after the petals hides their inner outlines, and the ears come last in `behind`
  // so that the mane does not cover them.
  return {
    coat,
    shade,
    pale,
    day: ['#cfd6f6', '#a5b0e6', '#fdf1cf'],
    night: ['#38437f', '#2a3365', '#7c86c4'],
    behind:
      petals.map((petal) => shape(petal, { color: mane, shade: '#b4562a' })).join('') +
      fill(oval(0, 4, 128, 118), mane) +
      pair(
        shape(oval(86, -88, 30), {
          color: coat,
          shade,
          marks: fill(oval(88, -84, 16), '#c9774a'),
        }),
      ),
    head: shape(outline, { color: coat, shade, marks: fill(oval(0, 76, 56, 42), pale) }),
    front: shape(
      through([
        [-34, -94],
        [-18, -122],
        [0, -132],
        [20, -122],
        [36, -94],
        [16, -74, 'sharp'],
        [4, -92],
        [-12, -66, 'sharp'],
      ]),
      { color: mane, shade: '#b4562a' },
    ),
    tail:
      limb('M-96 306Q-186 304 -192 236', 22, coat) +
      shape(
        through([
          [-192, 176, 'sharp'],
          [-166, 208],
          [-176, 244],
          [-206, 246],
          [-220, 212],
        ]),
        { color: mane, shade: '#b4562a' },
      ),
    eyes: [48, 10],
    mouth: 54,
    cheek: 78,
    nose: smallNose,
  };
}

function pony(): Animal {
  const [coat, shade, pale, mane, strand] = ['#c4805f', '#a36345', '#fbebdc', '#f7dfa9', '#d9b473'];
  const outline = both([
    [0, -110],
    [58, -102],
    [102, -58],
    [108, -6],
    [94, 38],
    [96, 74],
    [76, 108],
    [0, 124],
  ]);
  // The lower end, at 60, runs into the muzzle, which starts at 42 and has the same pale colour,
  // so no border shows between them.
  const star = both([
    [0, -74, 'sharp'],
    [17, -50],
    [9, -14],
    [24, 44],
    [0, 60],
  ]);
  const nostrils = pair(fill(oval(40, 70, 6, 8), '#b0765a'));
  // Drawn on the right and flipped when it is used, so the long hair hangs on the left only, with
  // its shadow side mirrored too.
  const falling = shape(
    through([
      [-30, -118],
      [30, -142],
      [96, -124],
      [136, -74],
      [130, -26],
      [154, 14],
      [134, 54],
      [158, 112, 'sharp'],
      [112, 100],
      [96, 134, 'sharp'],
      [40, 100],
    ]),
    {
      color: mane,
      shade: strand,
      marks:
        stroke('M84 -104Q124 -68 114 -22Q136 16 116 56Q116 80 134 96', 6, strand) +
        stroke('M112 -96Q132 -70 126 -40', 5, strand),
    },
  );
  return {
    coat,
    shade,
    pale,
    day: ['#fbd5c2', '#f2ad92', '#fff3e0'],
    night: ['#5c3558', '#472744', '#a9709b'],
    behind:
      flipped(falling) +
      ear(
        [
          [40, -92],
          [46, -136],
          [76, -168, 'sharp'],
          [102, -128],
          [96, -64],
        ],
        coat,
        shade,
        [
          [60, -92],
          [62, -126],
          [77, -146, 'sharp'],
          [90, -122],
          [86, -80],
        ],
        '#f0b6a6',
      ),
    head: shape(outline, {
      color: coat,
      shade,
      marks: fill(star, pale) + fill(oval(0, 92, 88, 50), pale) + nostrils,
    }),
    front: shape(
      through([
        [-34, -110],
        [4, -138],
        [50, -120],
        [62, -84],
        [50, -44, 'sharp'],
        [28, -70],
        [12, -50, 'sharp'],
        [-4, -78],
        [-30, -68, 'sharp'],
      ]),
      {
        color: mane,
        shade: strand,
        marks: stroke('M6 -122Q34 -112 42 -78', 5, strand),
      },
    ),
    eyes: [60, 4],
    mouth: 86,
    cheek: 76,
    nose: '',
  };
}

function polarBear(): Animal {
  const [coat, shade, pale] = ['#f7f6f1', '#cfdbe6', '#ffffff'];
  const outline = both(dome(125, 106, 110));
  // White would hardly show on this coat, so a grey oval lies below the white one, which is
  // smaller and shifted up and left. This leaves a grey edge of 6 on the right and 7 at the
  // bottom.
  return {
    coat,
    shade,
    pale,
    day: ['#f8b9a4', '#ee937c', '#ffe9d2'],
    night: ['#245078', '#1a3d5f', '#6aa1c4'],
    behind: pair(
      shape(oval(86, -84, 32), { color: coat, shade, marks: fill(oval(88, -80, 17), '#b9c8d6') }),
    ),
    head: shape(outline, {
      color: coat,
      shade,
      marks: fill(oval(0, 62, 54, 42), '#e4ebf0') + fill(oval(-3, 59, 51, 38), pale),
    }),
    eyes: [50, 8],
    mouth: 56,
    cheek: 82,
    nose: moved(smallNose, 0, 0, 0, 1.25),
  };
}

/**
 * The sharp points are the notches between the tufts, and the points beside them are the round
 * tips.
 */
function samoyed(): Animal {
  const [coat, shade, pale] = ['#fffaf1', '#ecd9c4', '#ffffff'];
  // The outline has soft tufts of fur.
  const outline = both([
    [0, -116],
    [22, -122],
    [38, -108, 'sharp'],
    [62, -108],
    [74, -92, 'sharp'],
    [110, -56],
    [126, -8],
    [132, 10, 'sharp'],
    [154, 22],
    [140, 48, 'sharp'],
    [154, 66],
    [130, 82, 'sharp'],
    [134, 106],
    [100, 104, 'sharp'],
    [90, 126],
    [58, 114, 'sharp'],
    [40, 130],
    [0, 120],
  ]);
  return {
    coat,
    shade,
    pale,
    day: ['#a8dbe2', '#78bcc8', '#f8f4dc'],
    night: ['#474386', '#35326b', '#8d88cf'],
    behind: ear(
      [
        [44, -92],
        [66, -138],
        [90, -146],
        [112, -118],
        [118, -46],
      ],
      coat,
      shade,
      [
        [64, -92],
        [76, -120],
        [90, -124],
        [102, -104],
        [104, -62],
      ],
      '#f4bfae',
    ),
    head: shape(outline, { color: coat, shade }),
    tail: shape(
      through([
        [-80, 300],
        [-136, 312],
        [-164, 290, 'sharp'],
        [-196, 286],
        [-196, 254, 'sharp'],
        [-220, 232],
        [-200, 208, 'sharp'],
        [-206, 176],
        [-166, 176, 'sharp'],
        [-134, 176],
        [-84, 240],
      ]),
      { color: coat, shade },
    ),
    eyes: [50, 8],
    mouth: 54,
    cheek: 82,
    nose: smallNose,
  };
}

/** The animal for each combination of the letters for energy, judgement and planning. */
export const animals: Record<string, () => Animal> = {
  ITJ: leopard,
  ITP: cat,
  IFJ: fox,
  IFP: fawn,
  ETJ: lion,
  ETP: pony,
  EFJ: polarBear,
  EFP: samoyed,
};
