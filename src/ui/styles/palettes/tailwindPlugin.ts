import { paletteRules } from './palettes.ts';
import { toneRules } from './toneRules.ts';

/** Writes the palettes into the style sheet. */
export default function palettes({ addBase }: { addBase(rules: object): void }) {
  addBase({ ...paletteRules, ...toneRules });
}
