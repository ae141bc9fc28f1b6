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

const themeRules = (id: string, palette: Palette): Rules => [
  [`${secondGeneration}[data-ui2-theme='${id}']`, palette.light],
  [`${secondGeneration}[data-ui2-theme='${id}']${dark}`, palette.dark],
];

/** The rules of a skin, and of the theme with the same name. */
const skinWithThemeRules = ([id, skin]: [string, SkinColors]): Rules => [
  ...skinRules(id, skinPalette(skin)),
  ...themeRules(id, skinPalette(skin, skin.theme)),
  ...Object.entries(skin.styles).map(([style, values]): Rules[number] => [
    // Include Japanese text, because it has font variables of its own.
    `${skinSelector(id)}, :root${style}, :root${style} .vl-japanese`,
    values,
  ]),
];

/** The CSS rules with the colours of all skins and themes. Later rules override earlier ones. */
export const paletteRules = Object.fromEntries(
  [
    [':root, :where([data-skin-preview])', defaultLight],
    ...skinRules('default', { light: {}, dark: defaultDark }),
    [secondGeneration, secondGenerationLight],
    [secondGeneration + dark, secondGenerationDark],
    ...Object.entries(themes).flatMap(([id, theme]) => themeRules(id, theme)),
    ...Object.entries(skins).flatMap(skinWithThemeRules),
  ].filter(([, values]) => values),
);
