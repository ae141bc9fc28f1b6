import { isSameJson } from '#base/isSameJson.ts';
import { noSlots, type ResolvedAppearance, type SlotMap } from '#ui/palette/skinContext.ts';
import { stylesOf, styleCatalog, type ThemeStyles } from './styleCatalog.ts';
import { styleCategories } from './styleCategories.ts';

const { defaultStyles, findOption } = styleCatalog;

/** Component styles together with their drawings. */
export interface LoadedStyles {
  styles: ThemeStyles;
  slots: SlotMap;
}

/** Returns the styles of a theme. If a style doesn't support the appearance, the default style replaces it. */
export const stylesIn = (appearance: ResolvedAppearance, styles: ThemeStyles): ThemeStyles =>
  stylesOf((category) => {
    const suited = findOption(category, styles[category])?.appearances?.includes(appearance);
    return suited === false ? defaultStyles[category] : styles[category];
  });

async function load(styles: ThemeStyles): Promise<LoadedStyles> {
  const loads = styleCategories.flatMap(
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

let latest: LoadedStyles = { styles: defaultStyles, slots: noSlots };

/** Returns the styles that were loaded last, so that the first frame can show them. */
export const latestStyles = (): LoadedStyles => latest;

export async function loadStyles(styles: ThemeStyles): Promise<LoadedStyles> {
  if (!isSameJson(styles, latest.styles)) latest = await load(styles);
  return latest;
}
