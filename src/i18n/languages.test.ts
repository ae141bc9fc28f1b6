import { expect, test, vi } from 'vitest';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { currentLocale, firstTexts, setLanguage, withTexts } from './languages.ts';
import { applySkinCopy } from './tables.ts';
import { t, textsOfLoadedLanguages } from './texts.ts';

test('texts follow the chosen language and the texts of the skin', async () => {
  await firstTexts;
  await setLanguage('zh');
  expect(t('common.userNameTooLong', { max: 8 })).toBe('昵称最多 8 个字符');

  applySkinCopy({ zh: { common: { retry: '再来一次' } }, en: [] as never });
  expect(t('common.retry')).toBe('再来一次');
  await setLanguage('en');
  expect(t('common.retry')).toBe('Retry');
  expect(currentLocale()).toBe('en-US');
  expect(textsOfLoadedLanguages('common.retry')).toEqual(['再来一次', 'Retry']);

  applySkinCopy();
  expect(textsOfLoadedLanguages('common.retry')).toEqual(['重试', 'Retry']);

  const newValue = 'labels.role.new';
  expect(t(newValue, { defaultValue: 'Guest' })).toBe('Guest');
});

test("shows Chinese while a language can't be loaded, and loads it again later", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.spyOn(console, 'warn').mockReturnValue();
  const fetching = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('offline'));
  await setLanguage('fr');
  expect([t('common.retry'), currentLocale()]).toEqual(['重试', 'fr-FR']);
  await vi.advanceTimersByTimeAsync(3000);
  await expect.poll(() => t('common.retry')).toBe('Réessayer');

  fetching.mockRejectedValueOnce(new TypeError('offline'));
  await setLanguage('es');
  await Promise.all([setLanguage('es'), setLanguage('es')]);
  expect(t('common.retry')).toBe('Reintentar');
  expect(fetching).toHaveBeenCalledTimes(4);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the later of two overlapping choices wins', async () => {
  await Promise.all([setLanguage('ko'), setLanguage('en')]);
  expect(currentLocale()).toBe('en-US');
});

test('fails like a missing module if the texts of a module are missing', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const gone = async () => new Response('', { status: 404 });
  const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation(gone);
  await setLanguage('ja');
  await expect(withTexts(Promise.resolve('part'), 'its texts')).rejects.toSatisfy(isChunkLoadError);
  fetching.mockRestore();
  expect(await withTexts(Promise.resolve('part'), 'its texts')).toBe('part');
  vi.restoreAllMocks();
});
