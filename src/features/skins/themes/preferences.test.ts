import { expect, test } from 'vitest';
import { resolveAppearance } from '../appearance.ts';
import { parseThemePreferences } from './preferences.ts';
import { styleCatalog } from './styleCatalog.ts';
import { styleCategories } from './styleCategories.ts';
import { stylesIn } from './styleLoading.ts';
import { getTheme, themeAppearance, themes } from './themes.ts';

const usual = { theme: 'green', appearance: 'light' };

test.each([
  ['{"theme":"ocean","appearance":"system"}', { theme: 'ocean', appearance: 'system' }],
  ['{"theme":"ocean"}', { ...usual, theme: 'ocean' }],
  ['{"theme":"classic","appearance":"dark"}', { ...usual, appearance: 'dark' }],
  ['{"theme":["ocean"],"appearance":"Dark"}', usual],
  ['null', usual],
  ['{"theme":', usual],
  [undefined, usual],
])('the stored preferences %s read as %o', (text, expected) => {
  expect(parseThemePreferences(text)).toEqual(expected);
});

test.each([
  ['doudou', 'dark', 'dark', 'light'],
  ['holland', 'system', 'dark', 'light'],
  ['cyber', 'system', 'dark', 'dark'],
  ['cyber', 'light', 'dark', 'light'],
] as const)('%s asked for %s while the system is %s shows %s', (id, wanted, system, shown) => {
  const preference = themeAppearance(id, wanted);
  expect(resolveAppearance(preference, ['light', 'dark'], system)).toBe(shown);
  expect(resolveAppearance(wanted, getTheme(id).appearances, system)).toBe(shown);
});

test('every theme names a style that exists in every category', () => {
  const unknown = themes.flatMap(({ id, styles }) =>
    styleCategories
      .filter((category) => !styleCatalog.findOption(category, styles[category]))
      .map((category) => [id, category, styles[category]]),
  );
  expect(unknown).toEqual([]);
  expect(getTheme('cyber').styles).toMatchObject({ player: 'cyber', companion: 'none' });
});

test('a style that does not suit the dark gives way to the usual one', () => {
  const { styles } = getTheme('doudou');
  expect(stylesIn('light', styles)).toEqual(styles);
  expect(stylesIn('dark', styles)).toEqual({ ...styles, background: 'plain' });
});
