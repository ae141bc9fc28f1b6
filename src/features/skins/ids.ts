/** Every skin, in the order of the catalogue. The service learns from this list which themes the client can draw. */
export const skinIds = [
  'default',
  'doudou',
  'cyber',
  'atompunk',
  'country',
  'pixfarm',
  'holland',
  'pink',
  'fruitfizz',
  'ink',
  'velisse',
  'dunhuang',
] as const;

export type SkinId = (typeof skinIds)[number];

export const appearances = ['system', 'light', 'dark'] as const;

/** What the user asks for. What is shown is only ever light or dark. */
export type Appearance = (typeof appearances)[number];
