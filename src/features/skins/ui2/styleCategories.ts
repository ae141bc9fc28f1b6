/** The order counts: what a later category draws replaces what an earlier one drew in the same place. */
export const ui2StyleCategories = [
  'player',
  'button',
  'font',
  'glyph',
  'nav',
  'companion',
  'ambience',
  'background',
] as const;

export type Ui2StyleCategory = (typeof ui2StyleCategories)[number];
