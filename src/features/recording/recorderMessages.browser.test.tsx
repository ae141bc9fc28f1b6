import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorder/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecorderMessages } from './useRecorderMessages.ts';
import { useRecordingTitle } from './useRecordingTitle.ts';

function AnyPage() {
  useRecorderMessages(false);
  useRecordingTitle();
  return null;
}

test('whoever is on another page or tab learns that the recording has paused by itself', async () => {
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <AnyPage />
      </ToastProvider>
    </MemoryRouter>,
  );
  const activity = () => usePageNameStore.getState().activity;
  const notice = page.getByText(t('microphone.silencePaused'));
  writeRecorder({ phase: 'recording' });
  await expect.poll(activity).toBe('Recording');

  writeRecorder({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  await expect.element(notice).toBeVisible();
  expect(activity()).toBe('Paused');

  writeRecorder({ phase: 'recording', pauseReason: undefined });
  await expect.element(notice).not.toBeInTheDocument();
  // Who pauses it knows.
  writeRecorder({ phase: 'paused' });
  await expect.poll(activity).toBe('Paused');
  expect(page.getByRole('listitem').elements()).toEqual([]);
  writeRecorder({ phase: 'idle' });
  await expect.poll(activity).toBe('');
});
