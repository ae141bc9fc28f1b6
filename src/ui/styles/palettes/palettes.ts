import { defaultDark, defaultLight, type Palette } from './defaultSkin.ts';
import { secondGenerationDark, secondGenerationLight } from './secondGeneration.ts';
import { skinPalette, type SkinColors } from './skinColors.ts';
import { atompunk } from './skins/atompunk.ts';
import { country } from './skins/country.ts';
import { cyber } from './skins/cyber.ts';
import { doudou } from './skins/doudou.ts';
import { dunhuang } from './skins/dunhuang.ts';
import { fruitfizz } from './skins/fruitfizz.ts';
import { holland } from './skins/holland.ts';
import { ink } from './skins/ink.ts';
import { pink } from './skins/pink.ts';
import { pixfarm } from './skins/pixfarm.ts';
import { velisse } from './skins/velisse.ts';
import { themes } from './themes.ts';

/** All skins except the default one, by the id in the attribute `data-skin`. */
export const skins: Record<string, SkinColors> = {
  doudou,
  cyber,
  atompunk,
  country,
  pixfarm,
  holland,
  pink,
  fruitfizz,
  ink,
  velisse,
  dunhuang,
};

type Rules = [selector: string, values: Record<string, string> | undefined][];

const dark = "[data-appearance='dark']";
const secondGeneration = ":root[data-ui-version='2'][data-skin]";

const skinSelector = (id: string) => `:root[data-skin='${id}'], [data-skin-preview='${id}']`;

const skinRules = (id: string, palette: Palette): Rules => [
  [skinSelector(id), palette.light],
  [`:root[data-skin='${id}']${dark}, [data-skin-preview='${id}']${dark}`, palette.dark],
];

const themeRules = (id: string, palette: Palette, root = `[data-ui2-theme='${id}']`): Rules => [
  [`${secondGeneration}${root}`, palette.light],
  [`${secondGeneration}${root}${dark}`, palette.dark],
];

const write = (rules: Rules): Record<string, object> =>
  Object.fromEntries(rules.filter(([, values]) => values)) as Record<string, object>;

/** The CSS rules with the colours that every page needs. Later rules override earlier ones. */
export const paletteRules = write([
  [':root, :where([data-skin-preview])', defaultLight],
  ...skinRules('default', { light: {}, dark: defaultDark }),
  [secondGeneration, secondGenerationLight],
  [secondGeneration + dark, secondGenerationDark],
  ...Object.entries(themes).flatMap(([id, theme]) => themeRules(id, theme)),
  // Used while the colours of the chosen theme are still loading.
  ...themeRules('green', themes.green!, '[data-ui2-awaited]'),
]);

/**
 * Returns the CSS rules of a skin and of the theme with the same name. They are loaded only by pages that show them.
 */
export function skinSheetRules(id: string): Record<string, object> {
  const skin = skins[id]!;
  return write([
    ...skinRules(id, skinPalette(skin)),
    ...themeRules(id, skinPalette(skin, skin.theme)),
    ...Object.entries(skin.styles).map(([style, values]): Rules[number] => [
      // Include Japanese text, because it has font variables of its own.
      `${skinSelector(id)}, :root${style}, :root${style} .vl-japanese`,
      values,
    ]),
  ]);
}
