import { noSlots, type SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { StyleCategory } from './themes/styleCategories.ts';

export async function loadSkinArt(skin: SkinId): Promise<SlotMap> {
  if (skin === 'default') return noSlots;
  const { skinFiles } = await import('./artFiles.ts');
  return (await skinFiles[skin]()).slots;
}

/** Loads the drawings of a skin for one kind of component, such as the player. */
export async function loadStyleArt(skin: SkinId, category: StyleCategory): Promise<SlotMap> {
  if (skin === 'default') return noSlots;
  const { styleFiles } = await import('./artFiles.ts');
  return (await styleFiles[skin]())[`${category}Slots`] ?? noSlots;
}
