/*
 * Drives the update of the web bundle on mobile from end to end, with a scripted service in place
 * of the server and a double in place of the native shell. Each test scripts the latest release,
 * runs the check or draws the prompt, and then reads which calls reached the shell.
 */
import { service } from '#base/testing/service.ts';
import { act } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * The double has to be in place before the modules below are evaluated. Static imports would run
 * ahead of this line, which is why those modules are imported dynamically.
 */
let host = installMobileShell();
const { applyWebBundle, checkWebBundle, notifyWebBundleReady } =
  await import('#features/updates/webBundle.ts');
const { BundleReadyPrompt } = await import('./BundleReadyPrompt.tsx');
const { writeRecorder } = await import('#features/recorderState/recorderStore.ts');

const answer = (version: string, url: string) =>
  service.script('GET /app/releases/latest', { status: 200, body: { version, url } });
/** Only the checksum of this bundle exists. The bundle itself would be downloaded by the shell. */
const bundleUrl = '/src/features/updates/sample.zip?signature=1';

// A new double starts with no recorded calls, so the counts and empty lists expected below cover
// one test only.
beforeEach(async () => {
  host = installMobileShell();
  await service.reset();
});

test('installs a newer bundle with its checksum, and activates it on request', async () => {
  await answer('99.0', bundleUrl);
  // The check alone already makes the shell install the bundle. Applying it later only activates
  // what is there.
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
  // A failure in the shell must come back as false and not as a rejection, because the prompt
  // awaits the result without catching anything.
  host.answer('WebBundleUpdater.activate', new Error('gone'));
  expect(await applyWebBundle(bundle)).toBe(false);
});

test.each([
  ['an older version', '0.0.1', bundleUrl],
  ['a URL without encryption', '99.0', 'http://files.example/client.zip'],
  ['a URL without a checksum', '99.0', '/src/features/updates/version.ts'],
])('%s installs nothing', async (_title, version, url) => {
  await answer(version, url);
  expect(await checkWebBundle()).toBeNull();
  expect(host.inputsOf('WebBundleUpdater.install')).toEqual([]);
});

test("if a bundle waits for the next start, doesn't look for another one", async () => {
  host.answer('WebBundleUpdater.getInfo', { apply: 'next-launch' });
  expect(await checkWebBundle()).toBeNull();
  // No request at all may have gone out: the waiting bundle is noticed before the service is asked
  // for the latest release.
  expect(await service.requests()).toEqual([]);
  await notifyWebBundleReady();
  expect(host.inputsOf('WebBundleUpdater.notifyReady')).toHaveLength(1);
});

test('offers a bundle only after the recording has ended, and not again if the user has declined', async () => {
  // React warns about act() unless this global flag is set.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  await answer('99.0', bundleUrl);
  writeRecorder({ phase: 'recording' });
  const show = () => act(async () => renderElement(<BundleReadyPrompt />));
  let place = await show();
  // Waits until the installation was requested, so that the empty prompt below is due to the
  // recording and not to a check that hasn't begun.
  await act(() => expect.poll(() => host.inputsOf('WebBundleUpdater.install')).toHaveLength(1));
  expect(place.textContent).toBe('');

  await act(async () => writeRecorder({ phase: 'idle' }));
  expect(place.querySelector('output')).not.toBeNull();
  // The second button is the one that postpones; the first applies the bundle. The index depends
  // on their order in BundleReadyPrompt.
  await act(async () => place.querySelectorAll('button')[1]!.click());
  expect(place.textContent).toBe('');
  // Drawing the prompt anew discards its component state, so only the remembered version "99.0"
  // can keep the offer away.
  undraw();
  place = await show();
  expect(place.textContent).toBe('');
});
