export type Leaning = 'E' | 'I' | 'N' | 'S' | 'T' | 'F' | 'J' | 'P' | 'A' | 'M';
export type Animal = 'leopard' | 'cat' | 'fox' | 'fawn' | 'lion' | 'pony' | 'polarBear' | 'samoyed';
export type Bent = 'NA' | 'NM' | 'SA' | 'SM';

/**
 * Two letters for each question. The first letter stands for an answer on the left of the scale, the second for one on
 * the right.
 */
const leanings: [Leaning, Leaning][] = [
  ['E', 'I'],
  ['N', 'S'],
  ['T', 'F'],
  ['J', 'P'],
  ['A', 'M'],
];

const animals: Record<string, Animal> = {
  ITJ: 'leopard',
  ITP: 'cat',
  IFJ: 'fox',
  IFP: 'fawn',
  ETJ: 'lion',
  ETP: 'pony',
  EFJ: 'polarBear',
  EFP: 'samoyed',
};

export const answerScale = { minValue: 1, maxValue: 7, defaultValue: 4 };

/** Returns the persona for the answers, as one letter for each question. */
export const personaOf = (values: number[]) =>
  leanings.map(([left, right], index) =>
    (values[index] ?? answerScale.defaultValue) <= answerScale.defaultValue ? left : right,
  );

export const animalOf = ([energy, , context, order]: Leaning[]) =>
  animals[`${energy}${context}${order}`]!;

export const bentOf = ([, notice, , , pace]: Leaning[]) => `${notice}${pace}` as Bent;
