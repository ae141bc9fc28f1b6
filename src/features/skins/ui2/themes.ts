import type { TextKey } from '#texts/keys.ts';
import type { ResolvedAppearance } from '#ui/palette/skinContext.ts';
import { skinCatalog } from '../catalog.ts';
import { skinIds, type Appearance, type SkinId } from '../ids.ts';
import { stylesOf, ui2StyleCatalog, type Ui2Styles } from './styleCatalog.ts';

const colours = ['mono', 'green', 'ocean', 'clay', 'violet'] as const;

export type Ui2ThemeId = (typeof colours)[number] | Exclude<SkinId, 'default'>;

/** A look of the whole interface: its colours, and one component style for each category. */
export interface Ui2Theme {
  id: Ui2ThemeId;
  nameKey: TextKey;
  descriptionKey: TextKey;
  appearances: readonly ResolvedAppearance[];
  styles: Ui2Styles;
}

const { defaultStyles, findOption } = ui2StyleCatalog;

const doudouStyles: Ui2Styles = {
  player: 'tail',
  button: 'jelly',
  font: 'playful',
  glyph: 'paw',
  nav: 'catear',
  companion: 'doudou',
  ambience: 'glow',
  background: 'dots',
};

/** The theme that dresses the interface in a skin. */
function skinTheme(id: Exclude<SkinId, 'default'>): Ui2Theme {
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

/** In the order in which they are offered. */
export const ui2Themes: readonly Ui2Theme[] = [
  ...colours.map((id): Ui2Theme => ({
    id,
    nameKey: `ui2.themes.${id}`,
    descriptionKey: `ui2.themes.${id}Desc`,
    appearances: ['light', 'dark'],
    styles: defaultStyles,
  })),
  ...skinIds.filter((id) => id !== 'default').map(skinTheme),
];

const themes = new Map<string | undefined, Ui2Theme>(ui2Themes.map((theme) => [theme.id, theme]));

/** The theme with this id; the default one for none or an unknown one. */
export const getUi2Theme = (id?: string): Ui2Theme => themes.get(id) ?? themes.get('green')!;

/** What the user asks for, unless the theme is drawn in one appearance only. */
export function ui2ThemeAppearance(themeId: string, preference: Appearance): Appearance {
  const { appearances } = getUi2Theme(themeId);
  return appearances.length === 1 ? appearances[0]! : preference;
}
