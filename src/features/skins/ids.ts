/**
 * All skins, in the order of the catalogue. The client sends this list to the service, which then knows the themes that
 * the client can show.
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
