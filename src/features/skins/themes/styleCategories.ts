/** The order counts: what a later category draws replaces what an earlier one drew in the same place. */
export const styleCategories = [
  'player',
  'button',
  'font',
  'glyph',
  'nav',
  'companion',
  'ambience',
  'background',
] as const;

export type StyleCategory = (typeof styleCategories)[number];
