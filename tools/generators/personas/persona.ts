/*
 * Turns a five-letter persona code into a complete SVG picture. The letters select the animal, the
 * scene, the sky and the neckwear, whose markup is then stacked from back to front: sky, tail and
 * body, rim, neck and arms, and finally the head. The figure is scaled as a whole, so its parts
 * keep the coordinates in which they were drawn.
 */
import { animals } from './animals.ts';
import { face, glasses, neck } from './face.ts';
import { fill, moved, shape, stroke } from './ink.ts';
import { lettersOf } from './letters.ts';
import { both, oval } from './lines.ts';
import { planting, reading, throwing, wondering } from './scenes.ts';
import { daySky, nightSky } from './skies.ts';
import type { Style } from './styles.ts';

/** The width and height of the picture. All positions are relative to the middle of the face. */
const size = 600;
const disc = { y: 66, radius: 284 };
const figure = 'translate(0 -12) scale(1.14)';

/** Returns the drawing of a persona, such as "ENFPA". */
export function drawPersona(code: string, { definitions = '', rules }: Style): string {
  const letters = lettersOf(code);
  const { seesLinks, acts, plans } = letters;
  // Only the first, third and fourth letters count here: "ENFPA" gives "EFP", the samoyed. A code
  // without an entry in the table makes this call throw.
  const animal = animals[`${code[0]}${code[2]}${code[3]}`]!();
  const { coat, shade, pale } = animal;
  const scene = seesLinks ? (acts ? throwing : wondering) : acts ? planting : reading;
  const [sky, hill] = seesLinks ? animal.night : animal.day;
  const scarf = seesLinks ? ['#f2b84b', '#d2922c'] : ['#4a6fa5', '#385686'];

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
  // Compared by object, because `throwing` has the same look and must not get glasses.
  const isReading = scene === reading;
  const head =
    (animal.behind ?? '') +
    animal.head +
    face(animal, letters, scene.look) +
    (isReading ? glasses(animal.eyes[0], animal.eyes[1] + 2) : '') +
    (animal.front ?? '');
  // Slightly larger than the sky, which would otherwise be visible at the edge.
  const reach = disc.radius + 1.6;
  const round = oval(0, disc.y, disc.radius);
  // The sky is cut to the disc, but the figure uses the room clip, which is open above the middle
  // of the disc and round below it. Ears and raised things can therefore pass the rim, while the
  // body ends at the circle.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">
<defs>
<clipPath id="disc"><path d="${round}"/></clipPath>
<clipPath id="room"><path d="M-300 -240H300V${disc.y}H${reach}A${reach} ${reach} 0 0 1 ${-reach} ${disc.y}H-300Z"/></clipPath>
<radialGradient id="glow"><stop stop-color="#ffe394" stop-opacity="0.85"/><stop offset="1" stop-color="#ffe394" stop-opacity="0"/></radialGradient>
${definitions}</defs>${rules ? `<style>${rules}</style>` : ''}
<g transform="translate(300 236)">
<g clip-path="url(#disc)"><g class="sky"><g>${fill(round, sky)}${seesLinks ? nightSky(animal) : daySky(animal)}</g></g></g>
<g clip-path="url(#room)"><g class="figure"><g><g transform="${figure}">${moved(animal.tail ?? '', 36, -14)}${body}</g>
${stroke(oval(0, disc.y, disc.radius - 3), 9, hill, 'class="rim"')}
<g transform="${figure}">
${neck(plans, scarf[0]!, scarf[1]!)}${scene.draw(coat)}
<g transform="rotate(${plans ? 0 : -6} 0 90)">${head}</g>
</g></g></g></g>
</g>
</svg>`;
}

/**
 * Each step doubles the list, from one empty string to 32 codes, beginning with "ENTJA" and ending
 * with "ISFPM".
 */
export const personaCodes: string[] = ['EI', 'NS', 'TF', 'JP', 'AM'].reduce<string[]>(
  (codes, letters) => codes.flatMap((code) => [...letters].map((letter) => code + letter)),
  [''],
);
