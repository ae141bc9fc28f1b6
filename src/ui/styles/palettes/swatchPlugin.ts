import { skins } from './palettes.ts';
import { secondGenerationDark, secondGenerationLight } from './secondGeneration.ts';
import { themes } from './themes.ts';

const inDark = "[data-ui2-theme][data-appearance='dark']";

/**
 * Returns the CSS rules for one option in the list of themes: the colour of the theme, and the background of its pages.
 */
function swatchRules(id: string, swatch: string, ground: string, darkGround: string) {
  const option = `[data-ui2-option='${id}']`;
  return {
    [`[data-ui2-theme] ${option}`]: { '--vl-ui2-swatch': swatch, '--vl-ui2-swatch-ground': ground },
    [`${inDark} ${option}`]: { '--vl-ui2-swatch-ground': darkGround },
  };
}

/** Adds the colours of the options in the list of themes to the style sheet. */
export default function swatches({ addBase }: { addBase(rules: object): void }) {
  const white = secondGenerationLight['--vl-bg']!;
  const black = secondGenerationDark['--vl-bg']!;
  addBase(swatchRules('mono', '32 32 32', white, black));
  addBase({ [`${inDark} [data-ui2-option='mono']`]: { '--vl-ui2-swatch': '238 238 238' } });
  for (const [id, { swatch }] of Object.entries(themes))
    addBase(swatchRules(id, swatch, white, black));
  for (const [id, { swatch, light, dark = light, theme }] of Object.entries(skins)) {
    const ground = theme?.light?.bg ?? light.bg;
    addBase(swatchRules(id, swatch, ground, theme?.dark?.bg ?? dark.bg));
  }
}
