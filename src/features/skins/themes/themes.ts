import type { TextKey } from '#i18n/keys.ts';
import type { ResolvedAppearance } from '#ui/palette/skinContext.ts';
import { skinCatalog } from '../catalog.ts';
import { skinIds, type Appearance, type SkinId } from '../ids.ts';
import { stylesOf, styleCatalog, type ThemeStyles } from './styleCatalog.ts';

const colours = ['mono', 'green', 'ocean', 'clay', 'violet'] as const;

export type ThemeId = (typeof colours)[number] | Exclude<SkinId, 'default'>;

/** A look of the whole interface: its colours, and a component style for each category. */
export interface Theme {
  id: ThemeId;
  nameKey: TextKey;
  descriptionKey: TextKey;
  appearances: readonly ResolvedAppearance[];
  styles: ThemeStyles;
}

const { defaultStyles, findOption } = styleCatalog;

const doudouStyles: ThemeStyles = {
  player: 'tail',
  button: 'jelly',
  font: 'playful',
  glyph: 'paw',
  nav: 'catear',
  companion: 'doudou',
  ambience: 'glow',
  background: 'dots',
};

/** Returns the theme with the colours and the component styles of a skin. */
function skinTheme(id: Exclude<SkinId, 'default'>): Theme {
  const { labelKey, descKey, appearances } = skinCatalog[id];
  const styles = stylesOf((category) => findOption(category, id)?.id ?? defaultStyles[category]);
  return {
    id,
    nameKey: labelKey,
    descriptionKey: descKey,
    appearances,
    styles: id === 'doudou' ? doudouStyles : styles,
  };
}

/** All themes, in the order in which the user sees them. */
export const themes: readonly Theme[] = [
  ...colours.map((id): Theme => ({
    id,
    nameKey: `ui2.themes.${id}`,
    descriptionKey: `ui2.themes.${id}Desc`,
    appearances: ['light', 'dark'],
    styles: defaultStyles,
  })),
  ...skinIds.filter((id) => id !== 'default').map(skinTheme),
];

const byId = new Map<string | undefined, Theme>(themes.map((theme) => [theme.id, theme]));

/** Returns the theme with this id. Returns the default theme if the id is missing or unknown. */
export const getTheme = (id?: string): Theme => byId.get(id) ?? byId.get('green')!;

/** Returns the user's preference, or the only appearance that the theme supports. */
export function themeAppearance(themeId: string, preference: Appearance): Appearance {
  const { appearances } = getTheme(themeId);
  return appearances.length === 1 ? appearances[0]! : preference;
}
