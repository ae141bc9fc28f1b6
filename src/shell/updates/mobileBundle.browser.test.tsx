import { service } from '#base/testing/service.ts';
import { act } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

let host = installMobileShell();
const { applyWebBundle, checkWebBundle, notifyWebBundleReady } =
  await import('#features/updates/webBundle.ts');
const { BundleReadyPrompt } = await import('./BundleReadyPrompt.tsx');
const { writeRecorder } = await import('#features/recorderState/recorderStore.ts');

const answer = (version: string, url: string) =>
  service.script('GET /app/releases/latest', { status: 200, body: { version, url } });
/** Its checksum lies beside this test; the bundle itself only the shell would fetch. */
const bundleUrl = '/src/features/updates/sample.zip?signature=1';

beforeEach(async () => {
  host = installMobileShell();
  await service.reset();
});

test('a newer bundle is staged with its checksum, and applied on request', async () => {
  await answer('99.0', bundleUrl);
  const bundle = (await checkWebBundle())!;
  expect(bundle).toEqual({ kind: 'mobile', version: '99.0', path: '/bundles/99.0' });
  expect(host.inputsOf('WebBundleUpdater.install')).toEqual([
    {
      url: location.origin + bundleUrl,
      version: '99.0',
      sha256: '948fe603f61dc036b5c596dc09fe3ce3f3d30dc90f024c85f3c82db2ccab679d',
    },
  ]);
  expect(await applyWebBundle(bundle)).toBe(true);
  host.answer('WebBundleUpdater.activate', new Error('gone'));
  expect(await applyWebBundle(bundle)).toBe(false);
});

test.each([
  ['an older version', '0.0.1', bundleUrl],
  ['an address that others can change', '99.0', 'http://files.example/client.zip'],
  ['an address without a checksum', '99.0', '/src/features/updates/version.ts'],
])('%s stages nothing', async (_title, version, url) => {
  await answer(version, url);
  expect(await checkWebBundle()).toBeNull();
  expect(host.inputsOf('WebBundleUpdater.install')).toEqual([]);
});

test('with a bundle waiting for the next start, the client looks for no other', async () => {
  host.answer('WebBundleUpdater.getInfo', { apply: 'next-launch' });
  expect(await checkWebBundle()).toBeNull();
  expect(await service.requests()).toEqual([]);
  await notifyWebBundleReady();
  expect(host.inputsOf('WebBundleUpdater.notifyReady')).toHaveLength(1);
});

test('the offer waits for the end of a recording, and stays away once it was put off', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  await answer('99.0', bundleUrl);
  writeRecorder({ phase: 'recording' });
  const show = () => act(async () => renderElement(<BundleReadyPrompt />));
  let place = await show();
  await act(() => expect.poll(() => host.inputsOf('WebBundleUpdater.install')).toHaveLength(1));
  expect(place.textContent).toBe('');

  await act(async () => writeRecorder({ phase: 'idle' }));
  expect(place.querySelector('output')).not.toBeNull();
  await act(async () => place.querySelectorAll('button')[1]!.click());
  expect(place.textContent).toBe('');
  undraw();
  place = await show();
  expect(place.textContent).toBe('');
});
