/*
 * Checks the rules that turn stored text into a theme, an appearance and a set of styles. Unusable
 * input must lead to the defaults, and the catalogue of themes must fit both the styles and the
 * appearances that it refers to.
 */
import { expect, test } from 'vitest';
import { resolveAppearance } from '../appearance.ts';
import { parseThemePreferences } from './preferences.ts';
import { styleCatalog } from './styleCatalog.ts';
import { styleCategories } from './styleCategories.ts';
import { stylesIn } from './styleLoading.ts';
import { getTheme, themeAppearance, themes } from './themes.ts';

const usual = { theme: 'green', appearance: 'light' };

// Each field falls back on its own: the unknown `classic` becomes `green`, but `dark` is kept. The
// array `["ocean"]` must be rejected, although it would turn into `ocean` as an object key.
// Incomplete JSON gives both defaults.
test.each([
  ['{"theme":"ocean","appearance":"system"}', { theme: 'ocean', appearance: 'system' }],
  ['{"theme":"ocean"}', { ...usual, theme: 'ocean' }],
  ['{"theme":"classic","appearance":"dark"}', { ...usual, appearance: 'dark' }],
  ['{"theme":["ocean"],"appearance":"Dark"}', usual],
  ['null', usual],
  ['{"theme":', usual],
  [undefined, usual],
])('reads the stored preferences %s as %o', (text, expected) => {
  expect(parseThemePreferences(text)).toEqual(expected);
});

test.each([
  ['doudou', 'dark', 'dark', 'light'],
  ['holland', 'system', 'dark', 'light'],
  ['cyber', 'system', 'dark', 'dark'],
  ['cyber', 'light', 'dark', 'light'],
] as const)(
  'the theme %s with the preference "%s" on a %s system is %s',
  (id, wanted, system, shown) => {
    // The appearance can be limited before it is resolved or while it is resolved, and both ways
    // must agree. For `doudou` with `dark`, each gives `light`.
    const preference = themeAppearance(id, wanted);
    expect(resolveAppearance(preference, ['light', 'dark'], system)).toBe(shown);
    expect(resolveAppearance(wanted, getTheme(id).appearances, system)).toBe(shown);
  },
);

test('every theme uses an existing style in each category', () => {
  // Collects the theme, category and style of each mismatch, so a failure shows exactly which
  // entries are wrong.
  const unknown = themes.flatMap(({ id, styles }) =>
    styleCategories
      .filter((category) => !styleCatalog.findOption(category, styles[category]))
      .map((category) => [id, category, styles[category]]),
  );
  expect(unknown).toEqual([]);
  expect(getTheme('cyber').styles).toMatchObject({ player: 'cyber', companion: 'none' });
});

test("replaces a style that doesn't support dark mode with the default style", () => {
  const { styles } = getTheme('doudou');
  expect(stylesIn('light', styles)).toEqual(styles);
  // Only the background of `doudou` lacks dark mode, so it becomes `plain` and the other styles
  // stay.
  expect(stylesIn('dark', styles)).toEqual({ ...styles, background: 'plain' });
});
