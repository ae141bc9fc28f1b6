/**
 * All skins, in the order of the catalogue. The client reports this list to the service as the themes that it can show.
 */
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

/** The user's preference. The page itself is always either light or dark. */
export type Appearance = (typeof appearances)[number];
