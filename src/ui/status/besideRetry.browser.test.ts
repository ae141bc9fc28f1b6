/*
 * Checks in several languages when the request to try again is cut from a message and when the
 * message stays whole.
 */
import { expect, onTestFinished, test } from 'vitest';
import { firstTexts, setLanguage } from '#texts/languages.ts';
import type { LanguageCode } from '#texts/supportedLanguages.ts';
import { besideRetry } from './besideRetry.ts';

// In the second Chinese case more than one character follows the request, so the message stays
// whole. "Please try again." alone has no sentence before it.
test.each<[LanguageCode, string, string]>([
  ['en', 'Couldn’t load. Please try again.', 'Couldn’t load.'],
  ['en', 'Please try again.', 'Please try again.'],
  ['zh', '加载失败，请重试。', '加载失败。'],
  ['zh', '复制失败，请重试，或手动复制。', '复制失败，请重试，或手动复制。'],
  ['ja', '保存できませんでした。もう一度お試しください。', '保存できませんでした。'],
  [
    'ja',
    '混み合っています。少し待ってからもう一度お試しください。',
    '混み合っています。少し待ってからもう一度お試しください。',
  ],
  [
    'ko',
    '파일을 읽지 못했습니다. 잠시 후 다시 시도해 주세요.',
    '파일을 읽지 못했습니다. 잠시 후 다시 시도해 주세요.',
  ],
])(
  'beside a button that tries again, a message does not ask for it (%s: %s)',
  async (code, message, shown) => {
    await firstTexts;
    await setLanguage(code);
    // The language outlasts a test, so English is restored even after a failure.
    onTestFinished(() => setLanguage('en'));
    expect(besideRetry(message)).toBe(shown);
  },
);
