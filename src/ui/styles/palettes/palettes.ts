import { defaultDark, defaultLight, type Palette, type TokenValues } from './defaultSkin.ts';
import { secondGenerationDark, secondGenerationLight } from './secondGeneration.ts';
import { themes } from './themes.ts';

/** The classic skins other than the default one, by the id that the root element carries. */
export const skins: Record<string, Palette> = {};

const dark = "[data-appearance='dark']";
const secondGeneration = ":root[data-ui-version='2'][data-skin]";

function skinRules(id: string, palette: Palette): [selector: string, values: object | undefined][] {
  const root = `:root[data-skin='${id}']`;
  const preview = `[data-skin-preview='${id}']`;
  return [
    [`${root}, ${preview}`, palette.light],
    [`${root}${dark}, ${preview}${dark}`, palette.dark],
  ];
}

/** The rules that give every token its value, weakest first. */
export function paletteRules(): Record<string, TokenValues> {
  const rules = [
    [':root, [data-skin-preview]', defaultLight],
    ...skinRules('default', { light: {}, dark: defaultDark }),
    ...Object.entries(skins).flatMap(([id, skin]) => skinRules(id, skin)),
    [secondGeneration, secondGenerationLight],
    [`${secondGeneration}${dark}`, secondGenerationDark],
    ...Object.entries(themes).flatMap(([id, theme]) => [
      [`${secondGeneration}[data-ui2-theme='${id}']`, theme.light],
      [`${secondGeneration}[data-ui2-theme='${id}']${dark}`, theme.dark],
      [`[data-ui2-theme] [data-ui2-option='${id}']`, { '--vl-ui2-swatch': theme.swatch }],
    ]),
  ];
  return Object.fromEntries(rules.filter(([, values]) => values));
}
