/*
 * Builds the SVG text of one persona picture from its five-letter code. The letters become five
 * yes-or-no traits. These choose the animal, the sky, the scarf and a scene, which sets the look
 * of the eyes and what the hands do. The helpers return pieces of SVG text that are joined into
 * one string, so whatever comes later in a sum covers what comes before it. `drawPersona` puts the
 * layers together and defines the glow that some scenes refer to.
 */
import { type Animal, animals } from './animals.ts';
import { fill, flipped, ink, limb, moved, pair, shape, stroke } from './ink.ts';
import { both, oval, through } from './lines.ts';

/** The picture is a square of this size. All places are counted from the middle of the face. */
const size = 600;
/**
 * The round sky. Its middle lies 66 below the middle of the face, so there is room above for the
 * head to rise out of it.
 */
const disc = { y: 66, radius: 284 };

/** Each letter of the code has one sign: mouth, sky, cheeks, neck and hands. */
interface Letters {
  isOutward: boolean;
  seesLinks: boolean;
  feels: boolean;
  plans: boolean;
  acts: boolean;
}

/**
 * Four points joined by curves that bend in towards the middle. `reach` is the distance from the
 * middle to a point: a star at y 66 with reach 13 has its tip at y 53.
 */
const star = (x: number, y: number, reach: number, color: string) =>
  fill(
    `M${x} ${y - reach}Q${x} ${y} ${x + reach} ${y}Q${x} ${y} ${x} ${y + reach}Q${x} ${y} ${x - reach} ${y}Q${x} ${y} ${x} ${y - reach}Z`,
    color,
  );

/**
 * The ends and bends of `links` are the places of the four stars and two dots drawn after it, so a
 * star that moves needs its point in the path moved too. The hill comes last and covers what
 * reaches below its edge. The first colour of `night` is skipped here, because `drawPersona`
 * paints the sky with it.
 */
function nightSky({ night: [, hill, glow] }: Animal): string {
  const links = 'M-246 66L-222 -34L-166 -104M214 -48L248 44L196 104';
  return (
    fill(oval(0, -10, 214), glow, 'opacity="0.28"') +
    stroke(links, 3, '#fff3cf', 'opacity="0.55"') +
    star(-246, 66, 13, '#ffe9ae') +
    star(-222, -34, 19, '#fff3cf') +
    star(214, -48, 15, '#fff3cf') +
    star(248, 44, 20, '#ffe9ae') +
    fill(oval(-166, -104, 6), '#fff3cf') +
    fill(oval(196, 104, 6), '#fff3cf') +
    [
      [-190, 120],
      [-120, -140],
      [130, -130],
      [170, -90],
      [-240, 130],
      [216, 140],
    ]
      .map(([x, y]) => fill(oval(x!, y!, 3.5), '#ffffff', 'opacity="0.7"'))
      .join('') +
    fill('M-300 250Q-150 170 0 232T300 216V400H-300Z', hill)
  );
}

/** A twig with leaves in pairs. */
function twig(color: string): string {
  // Only the right leaf is described. With `y` -18 and `length` 40, it grows from the stem at -18
  // to a tip at 40, -42.
  const leaf = (y: number, length: number) =>
    pair(
      fill(
        `M0 ${y}Q${length * 0.3} ${y - length * 0.75} ${length} ${y - length * 0.6}Q${length * 0.8} ${y + 4} 0 ${y}Z`,
        color,
      ),
    );
  // The root is at 0 0 and the twig grows upwards, so `daySky` can place it by its root, then turn
  // and scale it.
  return (
    stroke('M0 0V-118', 5, color) +
    leaf(-18, 40) +
    leaf(-52, 36) +
    leaf(-84, 28) +
    fill(oval(0, -126, 8, 15), color)
  );
}

function daySky({ day: [, hill, sun] }: Animal): string {
  return (
    fill(oval(0, -20, 204), sun) +
    moved(twig(hill), -232, 236, -10, 1.25) +
    moved(twig(hill), 236, 226, 14, 1.05) +
    fill('M-300 236Q-160 170 -20 224T300 206V400H-300Z', hill)
  );
}

function face(animal: Animal, { isOutward, feels }: Letters, look: Scene['look']) {
  const { eyes, mouth, cheek, nose } = animal;
  const [x, y] = eyes;
  // Each eye is drawn at its own place instead of being mirrored, so that the white highlight sits
  // on the left in both, as if from one light.
  const eye = (middle: number, light: string) =>
    fill(oval(middle, y, 13, 16.5), ink) +
    fill(oval(middle - 4, y - 6, 5.2), '#ffffff') +
    fill(oval(middle + 4, y + 7, 3), light);
  // All three looks are built and one is picked. The happy eyes are plain arcs without a
  // highlight, so they can be mirrored.
  const drawnEyes = {
    open: eye(x, '#ffffff') + eye(-x, '#ffffff'),
    wonder: eye(x, '#ffd777') + eye(-x, '#ffd777'),
    happy: pair(stroke(`M${x - 15} ${y + 7}Q${x} ${y - 12} ${x + 15} ${y + 7}`, 7)),
  }[look];
  const cheeks = feels
    ? pair(fill(oval(cheek, y + 34, 18, 12), '#f2776b', 'opacity="0.42"'))
    : pair(
        stroke(
          `M${cheek - 10} ${y + 30}l7 7M${cheek + 3} ${y + 27}l7 7`,
          4.5,
          '#c9604f',
          'opacity="0.5"',
        ),
      );
  // The outline of the open mouth is given as its right half, which starts and ends on the middle
  // line, where x is 0.
  const smile = isOutward
    ? shape(
        both([
          [0, mouth + 1],
          [21, mouth - 2, 'sharp'],
          [15, mouth + 18],
          [0, mouth + 25],
        ]),
        { color: '#8c2f3f', marks: fill(oval(0, mouth + 24, 13, 9), '#f28b82'), line: 6 },
      )
    : stroke(`M-15 ${mouth}Q-8 ${mouth + 11} 0 ${mouth + 1}Q8 ${mouth + 11} 15 ${mouth}`, 5.5);
  // The nose is placed from the mouth, so the two move together when an animal has a lower mouth.
  return drawnEyes + cheeks + smile + moved(nose, 0, mouth - 17);
}

/** Tidy for those who plan, in the wind for those who do not. */
function neck(plans: boolean, color: string, shade: string): string {
  if (plans) {
    const wing = shape(
      through([
        [4, 118],
        [50, 98],
        [56, 140],
      ]),
      { color, shade, line: 8 },
    );
    // The knot comes after the wings and hides their inner ends.
    return pair(wing) + shape(oval(0, 119, 13, 14), { color, shade, line: 8 });
  }
  const band = shape(
    through([
      [-84, 92],
      [0, 116],
      [84, 92],
      [80, 124],
      [0, 146],
      [-80, 124],
    ]),
    { color, shade, line: 8 },
  );
  const end = shape(
    through([
      [60, 118],
      [110, 108],
      [164, 128, 'sharp'],
      [150, 148],
      [158, 166, 'sharp'],
      [96, 148],
    ]),
    { color, shade, line: 8 },
  );
  // The loose end starts at x 60, within the band, so the band has to come second to cover the
  // place where they meet.
  return end + band;
}

/**
 * `look` goes to `face`. The result of `draw` is laid over the body and the scarf but under the
 * head.
 */
interface Scene {
  look: 'open' | 'wonder' | 'happy';
  /** What lies behind the arms, and what before them. */
  draw: (coat: string, shade: string) => string;
}

const paw = (x: number, y: number, coat: string) =>
  shape(oval(x, y, 25, 22), { color: coat, line: 8 }) +
  stroke(`M${x - 7} ${y + 6}v9M${x + 6} ${y + 6}v9`, 4);

const paperPlane =
  shape('M-58 14L58 -34L14 44L-4 18Z', { color: '#ffffff', line: 8 }) +
  fill('M-4 18L58 -34L4 40Z', '#c8d4ea') +
  stroke('M-4 18L58 -34', 4.5);

/** Lets a paper plane fly to the stars, and has the next one at hand. */
const throwing: Scene = {
  look: 'open',
  // The raised paw is drawn around 0 0 before it is moved, so that it turns about its own middle.
  // The lower paw follows the plane that it holds and so lies on top of it.
  draw: (coat) =>
    stroke('M150 78Q196 40 176 -16Q160 -54 186 -80', 4, '#fff3cf', 'stroke-dasharray="2 13"') +
    limb('M78 176Q132 158 150 106', 42, coat) +
    moved(paw(0, 0, coat), 151, 98, 200) +
    limb('M-86 178Q-132 214 -84 240', 42, coat) +
    fill(oval(-70, 206, 13), coat) +
    moved(paperPlane, -44, 214, -14, 0.92) +
    paw(-76, 238, coat) +
    moved(paperPlane, 196, -106, -8, 1.05),
};

/** Holds linked lights in a jar. */
const wondering: Scene = {
  look: 'wonder',
  // `url(#glow)` refers to the gradient that `drawPersona` defines, so the two names must match.
  // The four stars in the jar sit on the points of the line that links them. The lid and the paws
  // come after the jar in order to cover its edge.
  draw: (coat) =>
    limb('M-84 172Q-122 216 -70 246', 42, coat) +
    limb('M84 172Q122 216 70 246', 42, coat) +
    pair(fill(oval(76, 198, 22), coat)) +
    fill(oval(0, 232, 128, 120), 'url(#glow)') +
    shape('M-46 184Q-62 194 -62 214V270Q-62 292 -40 292H40Q62 292 62 270V214Q62 194 46 184Z', {
      color: '#2f4372',
      marks:
        fill(oval(0, 240, 78, 70), 'url(#glow)') +
        stroke('M-34 262L-14 222L16 248L36 212', 4, '#fff3cf') +
        star(-34, 262, 15, '#fff6d8') +
        star(-14, 222, 12, '#fff6d8') +
        star(16, 248, 16, '#fff6d8') +
        star(36, 212, 12, '#fff6d8') +
        stroke('M-48 206V262', 7, '#ffffff', 'opacity="0.55"'),
      line: 8,
    }) +
    shape('M-46 166H46Q52 166 52 172V184H-52V172Q-52 166 -46 166Z', { color: '#d99a4e', line: 8 }) +
    paw(-64, 250, coat) +
    paw(64, 250, coat),
};

/**
 * The stem is at 0 0 and the leaf points right, so a turn swings it about its stem: -30 points up
 * to the right, -150 up to the left.
 */
const leaf = (turn: number, length: number) =>
  moved(
    shape(
      `M0 0Q${length * 0.5} ${-length * 0.5} ${length} 0Q${length * 0.5} ${length * 0.34} 0 0Z`,
      {
        color: '#6dae5c',
        shade: '#4d8c46',
        line: 7,
      },
    ),
    0,
    0,
    turn,
  );

/** Waters what has just been planted. */
const planting: Scene = {
  look: 'happy',
  // Stem, handle and spout are each stroked twice, first wide and then narrower in colour. What
  // remains of the wide stroke is the outline: 20 under 11 leaves 4.5 on either side.
  draw: (coat) =>
    limb('M-84 178Q-136 206 -128 250', 42, coat) +
    moved(
      stroke('M0 0Q-3 -22 0 -36', 13) +
        stroke('M0 0Q-3 -22 0 -36', 6, '#4d8c46') +
        moved(leaf(-30, 46) + leaf(-150, 46), 0, -34) +
        shape('M-42 0H42L33 66H-33Z', { color: '#d9774f', shade: '#b85a38', line: 8 }) +
        shape('M-49 -8H49V12H-49Z', { color: '#ea9268', line: 8 }),
      -66,
      228,
    ) +
    [
      [-34, 148],
      [-50, 164],
      [-26, 170],
    ]
      .map(([x, y]) =>
        shape(`M${x} ${y! - 12}q9 12 0 18q-9 -6 0 -18Z`, { color: '#8fd0ee', line: 5 }),
      )
      .join('') +
    limb('M92 172Q160 168 158 196', 42, coat) +
    moved(
      stroke('M40 -20Q92 -34 84 16Q78 40 44 30', 20) +
        stroke('M40 -20Q92 -34 84 16Q78 40 44 30', 11, '#dcae3e') +
        stroke('M-36 18Q-72 6 -92 -26', 24) +
        stroke('M-36 18Q-72 6 -92 -26', 15, '#f5d26b') +
        shape(oval(-96, -32, 20, 9), { color: '#dcae3e', line: 8 }) +
        shape('M-42 -32Q0 -42 42 -32L48 40Q0 52 -48 40Z', {
          color: '#f5d26b',
          shade: '#dcae3e',
          line: 8,
        }),
      82,
      180,
      -16,
      0.9,
    ) +
    paw(152, 186, coat),
};

/**
 * The bridge runs between the inner edges of the two rims of radius 31. For eyes at x 50 it goes
 * from -19 to 19.
 */
const glasses = (x: number, y: number) =>
  pair(`<circle cx="${x}" cy="${y}" r="31" fill="none" stroke="${ink}" stroke-width="6"/>`) +
  stroke(`M${31 - x} ${y - 5}Q0 ${y - 15} ${x - 31} ${y - 5}`, 6);

/** Reads on before deciding. */
const reading: Scene = {
  look: 'open',
  draw: (coat) => {
    // The right page only; the left one is its mirror image. The cover reaches to x 142 and the
    // page to 128, so a red edge stays visible.
    const page = shape('M0 186Q52 156 128 172V276Q52 262 0 292Z', {
      color: '#fffaf0',
      marks: [0, 1, 2]
        .map((line) =>
          stroke(
            `M26 ${206 + 24 * line}Q62 ${190 + 24 * line} 104 ${196 + 24 * line}`,
            5,
            '#c9bfae',
          ),
        )
        .join(''),
      line: 8,
    });
    return (
      limb('M-84 172Q-140 200 -124 236', 42, coat) +
      limb('M84 172Q140 200 124 236', 42, coat) +
      pair(shape('M0 196Q56 168 142 182V292Q56 278 0 306Z', { color: '#c9574d', line: 8 })) +
      page +
      flipped(page) +
      paw(-136, 246, coat) +
      paw(136, 246, coat)
    );
  },
};

/**
 * Goes by position and compares with one letter of each pair, so any other letter counts as the
 * opposite. "ENFPA" gives true for all but `plans`.
 */
function lettersOf(code: string): Letters {
  const [energy, perception, judgement, planning, pace] = code;
  return {
    isOutward: energy === 'E',
    seesLinks: perception === 'N',
    feels: judgement === 'F',
    plans: planning === 'J',
    acts: pace === 'A',
  };
}

/** The picture of a persona, such as "ENFPA". */
export function drawPersona(code: string): string {
  const letters = lettersOf(code);
  const { seesLinks, acts, plans } = letters;
  // Only the first, third and fourth letters choose the animal: "ENFPA" and "ESFPM" both use
  // `EFP`. A code whose key is not in the table throws here.
  const animal = animals[`${code[0]}${code[2]}${code[3]}`]!();
  const { coat, shade, pale } = animal;
  // N with A throws, N with M wonders, S with A plants, S with M reads.
  const scene = seesLinks ? (acts ? throwing : wondering) : acts ? planting : reading;
  const sky = (seesLinks ? animal.night : animal.day)[0];
  const scarf = seesLinks ? ['#f2b84b', '#d2922c'] : ['#4a6fa5', '#385686'];

  // The outline runs on to y 440, far below the disc, so that the clip cuts the body off and its
  // lower edge never shows.
  const body = shape(
    both([
      [0, 84],
      [62, 96],
      [104, 160],
      [128, 260],
      [134, 420],
      [0, 440],
    ]),
    { color: coat, shade, marks: fill(oval(0, 300, 74, 130), pale) },
  );
  const isReading = scene === reading;
  // The order matters: the glasses lie over the eyes, and the `front` of an animal may cover both.
  const head =
    (animal.behind ?? '') +
    animal.head +
    face(animal, letters, scene.look) +
    (isReading ? glasses(animal.eyes[0], animal.eyes[1] + 2) : '') +
    (animal.front ?? '');
  // A hair wider than the sky, which would shine through at the edge.
  const reach = disc.radius + 1.6;
  const round = oval(0, disc.y, disc.radius);
  // The clip `room` is open above the middle of the disc and round below it, so ears may stand out
  // at the top while the body ends with the sky. It sits on the outer group, so the scaling inside
  // doesn't change it. The head of those who don't plan is tilted by 6 degrees about a point at
  // the neck.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">
<defs>
<clipPath id="disc"><path d="${round}"/></clipPath>
<clipPath id="room"><path d="M-300 -240H300V${disc.y}H${reach}A${reach} ${reach} 0 0 1 ${-reach} ${disc.y}H-300Z"/></clipPath>
<radialGradient id="glow"><stop stop-color="#ffe394" stop-opacity="0.85"/><stop offset="1" stop-color="#ffe394" stop-opacity="0"/></radialGradient>
</defs>
<g transform="translate(300 236)">
<g clip-path="url(#disc)">${fill(round, sky)}${seesLinks ? nightSky(animal) : daySky(animal)}</g>
<g clip-path="url(#room)"><g transform="translate(0 -12) scale(1.14)">
${moved(animal.tail ?? '', 36, -14)}${body}${neck(plans, scarf[0]!, scarf[1]!)}${scene.draw(coat, shade)}
<g transform="rotate(${plans ? 0 : -6} 0 90)">${head}</g>
</g></g>
</g>
</svg>`;
}

/**
 * Each step doubles the list, from "" to E and I, then EN, ES, IN and IS, up to 32 codes from
 * "ENTJA" to "ISFPM". The start must hold one empty string, since an empty list would stay empty.
 * The order of the pairs must match `lettersOf`.
 */
export const personaCodes: string[] = ['EI', 'NS', 'TF', 'JP', 'AM'].reduce<string[]>(
  (codes, letters) => codes.flatMap((code) => [...letters].map((letter) => code + letter)),
  [''],
);
