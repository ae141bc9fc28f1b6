/*
 * These browser tests render the microphone settings and the choice dialog, operate them by role
 * and name, and check the results in the page and in the selection store. The expected labels,
 * "Fake Audio Input 1" and "Fake Audio Input 2", have to be offered by the browser that runs the
 * tests. Selection and busy state live in stores outside the components, so the tests can also set
 * them directly.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useMicrophoneUse } from '../inUse.ts';
import { chooseMicrophone } from '../devices/chooseMicrophone.ts';
import { MicrophoneDialog } from './MicrophoneDialog.tsx';
import { MicrophoneSettingsContent } from './MicrophoneSettingsContent.tsx';
import { saveMicrophoneSelection, useMicrophoneSelectionStore } from '../devices/selection.ts';

const choice = (name: string | RegExp) => page.getByRole('radio', { name });
const button = (name: string) => page.getByRole('button', { name });
const selected = () => useMicrophoneSelectionStore.getState().selected;

// Both stores outlast a rendered component, so a choice or a busy recorder left by one test would
// change the next.
afterEach(() => {
  useMicrophoneUse.setState({ busy: false });
  useMicrophoneSelectionStore.setState({ selected: undefined });
});

test('uses the system default until the user chooses a microphone, and says when that microphone is missing', async () => {
  renderElement(<MicrophoneSettingsContent />);
  await expect.element(choice('System default')).toBeChecked();
  await choice(/Fake Audio Input 1/).click();
  await expect.poll(selected).toMatchObject({ label: 'Fake Audio Input 1' });

  saveMicrophoneSelection({ deviceId: 'gone', label: 'Old headset' });
  await expect.element(page.getByText('The microphone you chose isn’t connected.')).toBeVisible();
  await expect.element(button('Test microphone')).toBeDisabled();
});

test('shows the level of a tested microphone until the user stops the test or a recording begins', async () => {
  const place = renderElement(<MicrophoneSettingsContent />);
  /** Returns the height of the highest bar, as a fraction of the full height. */
  const highestBar = () =>
    Math.max(
      ...[...place.querySelectorAll('i')].map((bar) => Number(bar.style.scale.split(' ')[1])),
    );
  await button('Test microphone').click();
  // The two limits lie apart on purpose: a running test has to push a bar above 0.3, and stopping
  // empties the levels, so the highest bar falls below 0.2.
  await expect.poll(highestBar).toBeGreaterThan(0.3);
  await button('Stop the test').click();
  await expect.poll(highestBar).toBeLessThan(0.2);

  await button('Test microphone').click();
  useMicrophoneUse.setState({ busy: true });
  await expect.element(button('Test microphone')).toBeDisabled();
  await expect.element(choice('System default')).toBeDisabled();
});

test('returns the microphone that the user chooses', async () => {
  renderElement(<MicrophoneDialog />);
  // The promise is awaited only after the clicks, because it stays pending until the dialog is
  // answered.
  const answer = chooseMicrophone(undefined, true);
  await choice('Fake Audio Input 2').click();
  await button('Look for microphones again').click();
  await button('Use this microphone').click();
  expect(await answer).toMatchObject({ label: 'Fake Audio Input 2' });
  expect(selected()?.label).toBe('Fake Audio Input 2');
});
