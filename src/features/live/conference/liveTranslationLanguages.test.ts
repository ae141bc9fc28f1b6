/*
 * Checks that different spellings of a language code count as one language.
 */
import { expect, test } from 'vitest';
import type { LiveContent } from '#models/live/liveContent.ts';
import { translationLanguageReader } from './liveTranslationLanguages.ts';

test('lists each language once, even if its code is written in different ways', () => {
  const translations = (...codes: string[]) => codes.map((language) => ({ language, text: '' }));
  const live = {
    segments: [{ translations: translations('fr', ' zh_CN ') }],
    partial: { translations: translations('FR', '') },
    summary: { blocks: [{ translations: translations('zh-cn', 'ja') }] },
  } as unknown as LiveContent;
  // Lines are read first, so `fr` and the trimmed `zh_CN` set the spelling. `FR` and `zh-cn` add
  // nothing, and the empty code is skipped.
  expect(translationLanguageReader()(live)).toEqual(['fr', 'zh_CN', 'ja']);
});
