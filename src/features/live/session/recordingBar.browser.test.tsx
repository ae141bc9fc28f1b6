/*
 * Renders the recording bar in a real browser and drives it through the recorder store. The styles
 * are imported because one test measures positions on the page. The store is shared by the tests,
 * so each one sets the phase back to `idle` at its end.
 */
import '#ui/styles/styles.css';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { LiveRecordingBar } from './LiveRecordingBar.tsx';

test('offers to share the system audio again after it was lost', async () => {
  // Removes itself from the store like a successful restore, because the bar shows the button as
  // long as this function is there.
  const restoreSystemAudio = vi.fn(async () => writeRecorder({ restoreSystemAudio: undefined }));
  writeRecorder({ phase: 'recording', restoreSystemAudio });
  renderElement(<LiveRecordingBar variant="toolbar" />);
  const share = page.getByRole('button', { name: t('errors.restoreScreenShare') });
  await share.click();
  expect(restoreSystemAudio).toHaveBeenCalledOnce();
  await expect.element(share).not.toBeInTheDocument();
  writeRecorder({ phase: 'idle' });
});

test('at the bottom of a phone, the buttons stay in their place when the reason of a pause appears', async () => {
  await page.viewport(390, 844);
  writeRecorder({ phase: 'recording' });
  renderElement(
    <div style={{ position: 'fixed', insetInline: 0, bottom: 0 }}>
      <LiveRecordingBar variant="dock" />
    </div>,
  );
  const stop = page.getByRole('button', { name: t('record.stopRecording') });
  // Measures anew on each call, so the positions before and after the pause can be compared.
  const placeOfStop = () => stop.element().getBoundingClientRect().bottom;
  await expect.element(stop).toBeVisible();
  const before = placeOfStop();
  writeRecorder({ phase: 'paused', pauseReason: 'storage' });
  // Wait for the reason to appear before measuring again. Otherwise the comparison could pass on
  // the old layout.
  await expect.element(page.getByText(t('microphone.pauseReasons.storage')).last()).toBeVisible();
  expect(placeOfStop()).toBe(before);
  writeRecorder({ phase: 'idle', pauseReason: undefined });
});
