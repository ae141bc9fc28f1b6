import { beforeEach, expect, test, vi } from 'vitest';
import { installMiniProgram } from './doubles/miniProgram.ts';
import { isMiniProgram } from './miniProgram.ts';
import {
  copyTextInMiniProgram,
  loadMiniProgramApi,
  miniProgramShareTitle,
  postMiniProgramShare,
  previewImageInMiniProgram,
  shareToMiniProgramTimeline,
} from './miniProgramBridge.ts';

beforeEach(() => {
  Reflect.deleteProperty(window, '__wxjs_environment');
  Reflect.deleteProperty(window, 'wx');
});

test('outside the mini program nothing is loaded or opened', async () => {
  expect(isMiniProgram()).toBe(false);
  expect(await loadMiniProgramApi()).toBeNull();
  expect(await copyTextInMiniProgram('text')).toBe(false);
  expect(document.querySelector('script[src*="wx"]')).toBeNull();
});

test('a script that does not load is tried again', async () => {
  installMiniProgram({ scriptLoaded: false });
  const added = vi.spyOn(document.head, 'append').mockImplementation((script) => {
    (script as HTMLScriptElement).dispatchEvent(new Event('error'));
  });
  expect(await loadMiniProgramApi()).toBeNull();
  expect(await loadMiniProgramApi()).toBeNull();
  expect(added).toHaveBeenCalledTimes(2);
  added.mockRestore();
});

test('the share menu gets a page of this site or nothing', async () => {
  const { messages } = installMiniProgram();
  const share = { title: miniProgramShareTitle(' Talk '), path: '/share/abc', imageUrl: null };
  await postMiniProgramShare(share);
  await postMiniProgramShare({ ...share, path: '/share/abc?x=1' });
  const pagePath = location.pathname;
  expect(messages).toEqual([
    {
      type: 'appshell:share',
      pagePath,
      share: { title: 'Talk｜Vorlane 纪要', path: '/share/abc', imageUrl: null },
    },
    { type: 'appshell:share', pagePath, share: null },
  ]);
});

test('pages of the mini program open with what they need', async () => {
  const { pages } = installMiniProgram();
  expect(await copyTextInMiniProgram('')).toBe(false);
  expect(await copyTextInMiniProgram('a&b')).toBe(true);
  expect(await previewImageInMiniProgram('javascript:alert(1)')).toBe(false);
  expect(await previewImageInMiniProgram('https://images.example/a.png')).toBe(true);
  expect(await shareToMiniProgramTimeline({ title: ' ', path: '/share/abc' })).toBe(false);
  const title = '纪'.repeat(80);
  expect(await shareToMiniProgramTimeline({ title, path: '/share/abc' })).toBe(true);
  expect(pages.map(decodeURIComponent)).toEqual([
    '/pages/web/copy-text/index?text=a&b',
    '/pages/web/preview-image/index?url=https://images.example/a.png',
    `/pages/web/share-timeline/index?title=${'纪'.repeat(64)}&path=/share/abc`,
  ]);
});
