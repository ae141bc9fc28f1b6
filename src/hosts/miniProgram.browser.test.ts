/*
 * Tests the mini program bridge in a browser against a double that records posted messages and
 * opened pages. Each test starts outside the mini program and installs the double itself if it
 * needs one. The tests cover loading the script, the share message, and which values may open a
 * page.
 */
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

// Detection and the API lookup read these globals, so leftovers from one test would change the
// next.
beforeEach(() => {
  Reflect.deleteProperty(window, '__wxjs_environment');
  Reflect.deleteProperty(window, 'wx');
});

test('loads and opens nothing outside the mini program', async () => {
  expect(isMiniProgram()).toBe(false);
  expect(await loadMiniProgramApi()).toBeNull();
  expect(await copyTextInMiniProgram('text')).toBe(false);
  expect(document.querySelector('script[src*="wx"]')).toBeNull();
});

test('loads the script again after an error', async () => {
  installMiniProgram({ scriptLoaded: false });
  // The script never enters the document. Its error event fires inside `append`, when the handler
  // is already set, so loading ends at once without an API.
  const added = vi.spyOn(document.head, 'append').mockImplementation((script) => {
    (script as HTMLScriptElement).dispatchEvent(new Event('error'));
  });
  expect(await loadMiniProgramApi()).toBeNull();
  expect(await loadMiniProgramApi()).toBeNull();
  expect(added).toHaveBeenCalledTimes(2);
  added.mockRestore();
});

test('passes only pages of this site to the share menu', async () => {
  const { messages } = installMiniProgram();
  const share = { title: miniProgramShareTitle(' Talk '), path: '/share/abc', imageUrl: null };
  await postMiniProgramShare(share);
  // The query makes the path unfit to share. A message still goes out, but with a null share.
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

test('opens pages of the mini program, but none with an empty or unsafe value', async () => {
  const { pages } = installMiniProgram();
  expect(await copyTextInMiniProgram('')).toBe(false);
  expect(await copyTextInMiniProgram('a&b')).toBe(true);
  expect(await previewImageInMiniProgram('javascript:alert(1)')).toBe(false);
  expect(await previewImageInMiniProgram('https://images.example/a.png')).toBe(true);
  expect(await shareToMiniProgramTimeline({ title: ' ', path: '/share/abc' })).toBe(false);
  const title = '纪'.repeat(80);
  expect(await shareToMiniProgramTimeline({ title, path: '/share/abc' })).toBe(true);
  // Decoding makes the addresses readable: the `&` in `a&b` was sent as `%26`. The title of 80
  // characters arrives cut to 64, and the refused calls left no page.
  expect(pages.map(decodeURIComponent)).toEqual([
    '/pages/web/copy-text/index?text=a&b',
    '/pages/web/preview-image/index?url=https://images.example/a.png',
    `/pages/web/share-timeline/index?title=${'纪'.repeat(64)}&path=/share/abc`,
  ]);
});
