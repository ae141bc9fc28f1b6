import type { ResolvedAppearance, SlotMap } from '#ui/palette/skinContext.ts';
import { loadStyleArt } from '../art.ts';
import { skinIds, type SkinId } from '../ids.ts';
import { styleCategories, type StyleCategory } from './styleCategories.ts';

/** The id of a style option for each category. */
export type ThemeStyles = Readonly<Record<StyleCategory, string>>;

export interface StyleOption {
  id: string;
  loadSlots?: () => Promise<SlotMap>;
  /** If undefined, the option supports light and dark mode. */
  appearances?: readonly ResolvedAppearance[];
  /** Prefix of the text keys for hints that appear when the user opens another main tab. */
  tabHints?: string;
}

const drawn = (id: string, skin: SkinId, category: StyleCategory): StyleOption => ({
  id,
  loadSlots: () => loadStyleArt(skin, category),
});

/** The drawings of the skin `doudou` have their own ids, such as `tail` and `paw`. */
const skins = skinIds.filter((id) => id !== 'default' && id !== 'doudou');
const companions: readonly SkinId[] = ['pink', 'fruitfizz', 'ink', 'velisse', 'dunhuang'];

const drawnBySkins = (category: StyleCategory) => skins.map((id) => drawn(id, id, category));
const painted = (...ids: string[]): StyleOption[] => [...ids, ...skins].map((id) => ({ id }));

/** The first option of each category is the default. */
const options: Record<StyleCategory, readonly StyleOption[]> = {
  player: [{ id: 'line' }, drawn('tail', 'doudou', 'player'), ...drawnBySkins('player')],
  button: painted('flat', 'pill', 'jelly'),
  font: painted('system', 'playful'),
  glyph: [{ id: 'line' }, drawn('paw', 'doudou', 'glyph'), ...drawnBySkins('glyph')],
  nav: [{ id: 'line' }, drawn('catear', 'doudou', 'nav'), ...drawnBySkins('nav')],
  companion: [
    { id: 'none' },
    { ...drawn('doudou', 'doudou', 'companion'), tabHints: 'ui2.companionHints.doudou' },
    ...companions.map((id) => drawn(id, id, 'companion')),
  ],
  ambience: painted('none', 'glow'),
  background: painted('plain', 'dots').map((option) =>
    option.id === 'dots' ? { ...option, appearances: ['light'] } : option,
  ),
};

/** Returns a style for each category, as selected by `choose`. */
export const stylesOf = (choose: (category: StyleCategory) => string): ThemeStyles =>
  Object.fromEntries(
    styleCategories.map((category) => [category, choose(category)]),
  ) as ThemeStyles;

export const styleCatalog = {
  optionsOf: (category: StyleCategory) => options[category],
  findOption: (category: StyleCategory, id: string | undefined) =>
    options[category].find((option) => option.id === id),
  defaultStyles: stylesOf((category) => options[category][0]!.id),
};
