import { paletteRules } from './palettes.ts';

const tones = Array.from({ length: 20 }, (_, index) => index + 1);

/**
 * A CSS class for each of the 20 colours for people. Elements inside can use the same colour with classes such as
 * `bg-tone`.
 */
const toneRules: Record<string, object> = {
  ...Object.fromEntries(
    tones.map((tone) => [
      `.vl-tone--c${tone}`,
      {
        '--vl-tone': `var(--vl-person-c${tone}, var(--vl-cat-${tone}))`,
        '--vl-tone-start': `var(--vl-person-avatar-start-c${tone}, var(--vl-cat-start-${tone}))`,
        '--vl-tone-end': `var(--vl-person-avatar-end-c${tone}, var(--vl-cat-${tone}))`,
        '--vl-tone-avatar-on': `var(--vl-person-avatar-on-c${tone}, 255 255 255)`,
        color: 'rgb(var(--vl-tone))',
      },
    ]),
  ),
  '.vl-avatar--tinted': {
    color: 'rgb(var(--vl-tone-avatar-on))',
    'background-image':
      'linear-gradient(135deg, rgb(var(--vl-tone-start)), rgb(var(--vl-tone-end)))',
  },
};

/** Adds the palettes to the style sheet. */
export default function palettes({ addBase }: { addBase(rules: object): void }) {
  addBase({ ...paletteRules, ...toneRules });
}
