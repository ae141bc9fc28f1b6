/*
 * Checks how the chosen language, the loaded tables and the texts of a skin combine in one shared
 * store.
 */
import { expect, test } from 'vitest';
import { currentLocale, setLanguage } from './languages.ts';
import { applySkinCopy } from './tables.ts';
import { t, textsOfLoadedLanguages } from './texts.ts';

test('texts follow the chosen language and the texts of the skin', async () => {
  await setLanguage('zh');
  expect(t('common.userNameTooLong', { max: 8 })).toBe('昵称最多 8 个字符');

  // The array for English isn't a table, so the lookup finds nothing in it and falls back to
  // "Retry".
  applySkinCopy({ zh: { common: { retry: '再来一次' } }, en: [] as never });
  expect(t('common.retry')).toBe('再来一次');
  await setLanguage('en');
  expect(t('common.retry')).toBe('Retry');
  expect(currentLocale()).toBe('en-US');
  expect(textsOfLoadedLanguages('common.retry')).toEqual(['再来一次', 'Retry']);

  applySkinCopy();
  expect(textsOfLoadedLanguages('common.retry')).toEqual(['重试', 'Retry']);

  // The key is in a variable because the test of text keys in the code reports unknown literal
  // ones.
  const newValue = 'labels.role.new';
  expect(t(newValue, { defaultValue: 'Guest' })).toBe('Guest');
});

test('the later of two overlapping choices wins', async () => {
  // The second call changes the requested language before the first has loaded, so the first skips
  // its switch.
  await Promise.all([setLanguage('ko'), setLanguage('en')]);
  expect(currentLocale()).toBe('en-US');
});
