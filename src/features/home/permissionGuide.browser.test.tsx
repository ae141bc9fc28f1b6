/*
 * Checks how the permission guide leads to the first recording when no microphone can be found.
 * The small page below connects the real guide hook to its sheet, and a spy takes the place of the
 * recording. Each case sets the source in the shared recorder store, then presses Record and
 * Continue.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { useRecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import { RecordingPermissionGuideSheet } from './RecordingPermissionGuideSheet.tsx';

function Home({ userId, record }: { userId: number; record: () => void }) {
  const guide = useRecordingGuide(userId);
  return (
    <>
      <button onClick={() => guide.beforeFirstRecording(record)}>Record</button>
      <RecordingPermissionGuideSheet guide={guide} continueLabel="Continue" />
    </>
  );
}

test.each<[RecordingSource, number]>([
  ['system', 1],
  // The browser asks for the screen right after the click, and for the microphone only after that.
  ['mixed', 1],
  ['microphone', 0],
])(
  'before the microphone is allowed, starts the first recording unless its only source is the microphone: %s',
  async (source, recordings) => {
    // Both spies reject with this error, so neither the request for the microphone nor the query
    // of its permission succeeds.
    const missing = new DOMException('None', 'NotFoundError');
    const ask = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(missing);
    const look = vi.spyOn(navigator.permissions, 'query').mockRejectedValue(missing);
    writeRecorder({ source });
    onTestFinished(() => {
      ask.mockRestore();
      look.mockRestore();
      writeRecorder({ source: 'microphone' });
    });
    const record = vi.fn<() => void>();
    // The lengths of the three names differ (6, 5 and 10), so each case has a user of its own.
    renderElement(<Home key={source} userId={source.length} record={record} />);
    await page.getByRole('button', { name: 'Record' }).click();
    await page.getByRole('button', { name: 'Continue' }).click();
    // Wait for the alert first. Otherwise, a count of 0 would pass before the request has failed.
    if (recordings === 0) await expect.element(page.getByRole('alert')).toBeVisible();
    expect(record).toHaveBeenCalledTimes(recordings);
  },
);
