/*
 * Checks how theme messages are mapped: a missing appearance gets a fallback, while a missing id
 * or an unsafe number throws.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ThemeSchema, UserThemeSettingsSchema } from '#schema/vorlane/operations/v1/theme_pb.ts';
import { mapTheme, mapThemeSettings } from './themeMapping.ts';

test("uses the system's appearance if the user has not chosen one", () => {
  const settings = fromJson(UserThemeSettingsSchema, { effectiveThemeId: 'cyber' });
  expect(mapThemeSettings(settings)).toMatchObject({ theme_id: undefined, appearance: 'system' });
  expect(() => mapThemeSettings()).toThrow('effective_theme_id is required');
});

test('rejects a theme without an id, or with a version that is too large for a number', () => {
  // Returns a function, because `toThrow` has to make the call itself to catch the error.
  const read = (json: object) => () => mapTheme(fromJson(ThemeSchema, json));
  expect(read({})).toThrow('theme_id is required');
  // The version is 2^53 + 1, which a number would round to 9007199254740992. It is written as text
  // to keep its last digit.
  expect(read({ themeId: 'ink', version: '9007199254740993' })).toThrow('theme.version');
});
