import { noSlots, type SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { StyleCategory } from './themes/styleCategories.ts';

/** What a skin draws itself, fetched when the skin is first shown. */
export async function loadSkinArt(skin: SkinId): Promise<SlotMap> {
  if (skin === 'default') return noSlots;
  const { skinFiles } = await import('./artFiles.ts');
  return (await skinFiles[skin]()).slots;
}

/** What a skin draws for one category of component styles, fetched when a theme first uses it. */
export async function loadStyleArt(skin: SkinId, category: StyleCategory): Promise<SlotMap> {
  if (skin === 'default') return noSlots;
  const { styleFiles } = await import('./artFiles.ts');
  return (await styleFiles[skin]())[`${category}Slots`] ?? noSlots;
}
