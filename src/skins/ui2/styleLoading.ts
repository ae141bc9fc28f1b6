import { noSlots, type ResolvedAppearance, type SlotMap } from '#ui/palette/skinContext.ts';
import { stylesOf, ui2StyleCatalog, type Ui2Styles, ui2StyleCategories } from './styleCatalog.ts';

const { defaultStyles, findOption } = ui2StyleCatalog;

/** Component styles with everything that they draw. */
export interface LoadedStyles {
  styles: Ui2Styles;
  slots: SlotMap;
}

/** The styles that a theme asks for, with the usual one where an option does not suit the appearance. */
export const stylesIn = (appearance: ResolvedAppearance, styles: Ui2Styles): Ui2Styles =>
  stylesOf((category) => {
    const suited = findOption(category, styles[category])?.appearances?.includes(appearance);
    return suited === false ? defaultStyles[category] : styles[category];
  });

export async function loadStyles(styles: Ui2Styles): Promise<LoadedStyles> {
  const loads = ui2StyleCategories.flatMap(
    (category) => findOption(category, styles[category])?.loadSlots ?? [],
  );
  if (loads.length === 0) return { styles, slots: noSlots };
  try {
    const maps = await Promise.all(loads.map((load) => load()));
    return { styles, slots: Object.assign({}, ...maps) };
  } catch (failure) {
    console.error('[ui2-skin] component styles failed to load; showing the default look', failure);
    return { styles: defaultStyles, slots: noSlots };
  }
}
