/** The order matters: if two categories draw the same place in the interface, the later category wins. */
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
