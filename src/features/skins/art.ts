import { noSlots, type SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { Ui2StyleCategory } from './ui2/styleCategories.ts';

const ofSkins = import.meta.glob<SlotMap>('./art/*/slots.tsx', { import: 'slots' });
const ofStyles = import.meta.glob<Record<string, SlotMap | undefined>>('./art/*/options.tsx');

/** What a skin draws itself, fetched when the skin is first shown. */
export const loadSkinArt = async (skin: SkinId): Promise<SlotMap> =>
  (await ofSkins[`./art/${skin}/slots.tsx`]?.()) ?? noSlots;

/** What a skin draws for one category of component styles, fetched when a theme first uses it. */
export const loadStyleArt = async (skin: SkinId, category: Ui2StyleCategory): Promise<SlotMap> =>
  (await ofStyles[`./art/${skin}/options.tsx`]?.())?.[`${category}Slots`] ?? noSlots;
