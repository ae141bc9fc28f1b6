import { toOklab, type Rgb } from './color.ts';

export const PERSON_TONE_COUNT = 20;

/**
 * Maps each trimmed name to its tone, in the order in which the tones were assigned. A tone is the number of one of the
 * skin's 20 colours for people.
 */
export type ToneAssignment = ReadonlyMap<string, number>;

/** Returns the tone that follows from the name alone, from 1 to 20. */
export function personToneIndex(name: string): number {
  let hash = 0;
  for (let index = 0; index < name.length; index++) {
    hash = (Math.imul(hash, 31) + name.charCodeAt(index)) >>> 0;
  }
  return (hash % PERSON_TONE_COUNT) + 1;
}

export const personToneClass = (name: string): string => `vl-tone--c${personToneIndex(name)}`;

const isColor = (color: Rgb) =>
  color.length === 3 && color.every((channel) => channel >= 0 && channel <= 255);

/** Gives each new name the tone that differs most from the last assigned tones. Names in `previous` keep their tone. */
export function assignDistinctTones(
  names: readonly string[],
  palette: readonly Rgb[],
  previous: ToneAssignment = new Map(),
): ToneAssignment {
  if (palette.length !== PERSON_TONE_COUNT || !palette.every(isColor)) {
    throw new Error(`人物色板必须包含 ${PERSON_TONE_COUNT} 个有效 RGB 色值`);
  }
  const colors = palette.map(toOklab);
  const distance = (first: number, second: number) => {
    const [from, to] = [colors[first - 1]!, colors[second - 1]!];
    return Math.hypot(from[0] - to[0], from[1] - to[1], from[2] - to[2]);
  };
  const tones = new Map(previous);
  const usedTones = [...previous.values()];
  for (const name of names.map((text) => text.trim())) {
    if (!name || tones.has(name)) continue;
    const tone = farthestTone(
      personToneIndex(name),
      usedTones.slice(1 - PERSON_TONE_COUNT),
      distance,
    );
    tones.set(name, tone);
    usedTones.push(tone);
  }
  return tones;
}

function farthestTone(
  start: number,
  recent: readonly number[],
  distance: (first: number, second: number) => number,
): number {
  let best = { tone: start, score: -1 };
  for (let step = 0; step < PERSON_TONE_COUNT; step++) {
    const tone = ((start - 1 + step) % PERSON_TONE_COUNT) + 1;
    if (recent.includes(tone)) continue;
    const score = recent.length ? Math.min(...recent.map((other) => distance(tone, other))) : 0;
    // Ignore rounding errors, so that the first of several equally good tones wins.
    if (score > best.score + 1e-9) best = { tone, score };
  }
  return best.tone;
}
