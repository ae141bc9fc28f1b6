import '#base/unbuilt.ts';
import { noSlots, type SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { Ui2StyleCategory } from './ui2/styleCategories.ts';

/** What a skin draws itself, fetched when the skin is first shown. */
export const loadSkinArt = (_skin: SkinId): Promise<SlotMap> => Promise.resolve(noSlots);

/** What a skin draws for one category of component styles, fetched when a theme first uses it. */
export const loadStyleArt = (_skin: SkinId, _category: Ui2StyleCategory): Promise<SlotMap> =>
  Promise.resolve(noSlots);
