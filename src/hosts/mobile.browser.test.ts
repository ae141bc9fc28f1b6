/*
 * Tests the modules that use the mobile shell's plugins, against a double that answers calls,
 * fires events and records inputs. The modules are imported once, after a first shell is
 * installed, while most tests install a shell of their own. This works because the plugins are
 * looked up at each use.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { installMobileShell } from './doubles/mobile.ts';

/**
 * Installed before the dynamic imports below, so the modules load with a shell in place. The last
 * test checks that this shell got no calls.
 */
const installed = installMobileShell();
const { installNativeAppLinks } = await import('./nativeAppLinks.ts');
const { saveFile } = await import('./fileDownload.ts');
const { canShareImage, saveImageFile, shareImageFile } = await import('./nativeImageSave.ts');
const { isNativeShell } = await import('./facts.ts');
const { getMobilePlatform } = await import('./mobile.ts');

afterEach(() => vi.restoreAllMocks());

test('returns the platform of the shell', () => {
  expect([isNativeShell(), getMobilePlatform()]).toEqual([true, 'android']);
});

test('opens links of this site, at most eight at a time', async () => {
  const host = installMobileShell();
  const many = Array.from({ length: 10 }, () => ({ kind: 'link', value: '/chat' }));
  host.answer('AppControl.takePendingLinks', { links: many });
  const open = vi.fn();
  const uninstall = installNativeAppLinks(open);
  await expect.poll(() => open).toHaveBeenCalledTimes(8);

  open.mockClear();
  // Only the last path passes. The others lead to another site, hold a backslash or a line break,
  // or lack the leading slash.
  const paths = ['//other.example', '/\\other.example', '/a\nb', 'chat', '/timeline?id=4'];
  host.answer('AppControl.takePendingLinks', { paths });
  host.emit('AppControl', 'appLinkPending');
  await expect.poll(() => open.mock.calls).toEqual([['/timeline?id=4']]);

  uninstall();
  host.emit('AppControl', 'appLinkPending');
  // One request followed the adding of the listener and one the event. The event after `uninstall`
  // caused none.
  expect(host.inputsOf('AppControl.takePendingLinks')).toHaveLength(2);
});

test('takes links that arrive during a request with one further request', async () => {
  const host = installMobileShell();
  let release: (answer: object) => void = () => undefined;
  host.answer('AppControl.takePendingLinks', new Promise((resolve) => (release = resolve)));
  const uninstall = installNativeAppLinks(() => undefined);
  await expect.poll(() => host.calls).toHaveLength(1);
  // These events arrive while the first request is still open. They are merged into one, so the
  // total is two calls, not four.
  for (let times = 0; times < 3; times += 1) host.emit('AppControl', 'appLinkPending');
  release({});
  await expect.poll(() => host.calls).toHaveLength(2);
  uninstall();
});

test('exports a file in parts on an iPhone', async () => {
  const host = installMobileShell({ platform: 'ios' });
  // The numbers 0 to 54,999 and their line breaks make 318,889 bytes, which take three parts.
  const content = Array.from({ length: 55_000 }, (_, line) => line).join('\n');
  await saveFile(new Blob([content]), 'notes/of: today.pdf');
  expect(host.inputsOf('FileExport.append')).toHaveLength(3);
  expect(host.inputsOf('FileExport.discard')).toHaveLength(1);
  expect(await host.savedFiles.get('notes_of: today.pdf')?.text()).toBe(content);

  // `discard` runs after a failed export as well as after a successful one, so its count rises
  // from one to two.
  host.answer('FileExport.append', new Error('disk full'));
  await expect(saveFile(new Blob(['x']), 'a.txt')).rejects.toThrow('disk full');
  expect(host.inputsOf('FileExport.discard')).toHaveLength(2);
  // `dispatchEvent` returns false if a listener cancels the event, so true shows that nothing
  // holds the page back after the failure.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(true);

  delete host.plugins.FileExport;
  await expect(saveFile(new Blob(['x']), 'a.txt')).rejects.toThrow('update the iOS application');
});

test('downloads a file on all other systems', async () => {
  installMobileShell({ platform: 'android' });
  // The mock stops the real download. It is a `function` because it reads the clicked link from
  // `this`.
  const clicked = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    expect([this.download, this.rel]).toEqual(['a.txt', 'noreferrer']);
  });
  await saveFile(new Blob(['x']), 'a.txt');
  expect(clicked).toHaveBeenCalledTimes(1);
});

test('saves an image to the gallery, and shares an image', async () => {
  const host = installMobileShell();
  expect(await saveImageFile(new Blob(['x']), 'card.png')).toBe('gallery');
  expect(await host.savedFiles.get('card.png')?.text()).toBe('x');
  expect(canShareImage('card.png')).toBe(true);
  await shareImageFile(new File(['x'], 'card.png'), 'My day');
  expect(host.inputsOf('AppControl.shareImage')).toEqual([
    { data: btoa('x'), filename: 'card.png', title: 'My day' },
  ]);
  expect(installed.calls).toEqual([]);
});
