/*
 * Checks that a translation is picked by its normalized tag, else as the sole related language,
 * and that two candidates for zh give undefined.
 */
import { expect, test } from 'vitest';
import { pickTextTranslation } from './translations.ts';

test.each([
  ['zh_CN', ['zh-cn'], 'zh-cn'],
  ['en', ['fr', 'en-GB'], 'en-GB'],
  ['zh', ['zh-Hans', 'zh-Hant'], undefined],
  ['zh-Hant', ['zh-Hans', 'zh-hant'], 'zh-hant'],
])('picks for %s from %j: %s', (wanted, offered, found) => {
  const translations = offered.map((language) => ({ language, text: language }));
  expect(pickTextTranslation(translations, wanted)).toBe(found);
});
