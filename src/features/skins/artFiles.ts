/*
 * Maps each skin except `default` to functions that import its drawings. A module loads when its
 * function is called, and a failed load rejects the promise that the caller holds.
 */
import type { SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { StyleCategory } from './themes/styleCategories.ts';

/**
 * A new `SkinId` fails to compile until both tables have an entry for it.
 */
type FileOfEach<Contents> = Record<Exclude<SkinId, 'default'>, () => Promise<Contents>>;

// Write each path as a literal, because the build searches for these `import()` calls.

/** The drawings of whole skins, which only demo pages load. */
export const skinFiles: FileOfEach<{ slots: SlotMap }> = {
  doudou: () => import('./art/doudou/whole/slots.tsx'),
  cyber: () => import('./art/cyber/whole/slots.tsx'),
  atompunk: () => import('./art/atompunk/whole/slots.tsx'),
  country: () => import('./art/country/whole/slots.tsx'),
  pixfarm: () => import('./art/pixfarm/whole/slots.tsx'),
  holland: () => import('./art/holland/whole/slots.tsx'),
  pink: () => import('./art/pink/whole/slots.tsx'),
  fruitfizz: () => import('./art/fruitfizz/whole/slots.tsx'),
  ink: () => import('./art/ink/whole/slots.tsx'),
  // This module builds on `chosenParts.tsx` of the same skin, so loading it also brings in that
  // file and its stylesheet.
  velisse: () => import('./art/velisse/whole/slots.tsx'),
  dunhuang: () => import('./art/dunhuang/whole/slots.tsx'),
};

/** The drawings that themes use, by kind of component. */
export const styleFiles: FileOfEach<{
  /**
   * Derives export names from categories: `player` would give `playerSlots`. The `?` lets a skin
   * leave out a group, so readers must expect `undefined`.
   */
  [Category in StyleCategory as `${Category}Slots`]?: SlotMap;
}> = {
  doudou: () => import('./art/doudou/chosenParts.tsx'),
  cyber: () => import('./art/cyber/chosenParts.tsx'),
  atompunk: () => import('./art/atompunk/chosenParts.tsx'),
  country: () => import('./art/country/chosenParts.tsx'),
  pixfarm: () => import('./art/pixfarm/chosenParts.tsx'),
  holland: () => import('./art/holland/chosenParts.tsx'),
  pink: () => import('./art/pink/chosenParts.tsx'),
  fruitfizz: () => import('./art/fruitfizz/chosenParts.tsx'),
  ink: () => import('./art/ink/chosenParts.tsx'),
  velisse: () => import('./art/velisse/chosenParts.tsx'),
  dunhuang: () => import('./art/dunhuang/chosenParts.tsx'),
};
