import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useRecorderStore, writeRecorder } from '#features/recorder/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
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

test('the live view of a phone says by itself why the recording has paused', async () => {
  await page.viewport(390, 844);
  renderElement(
    <MemoryRouter initialEntries={[appRoutes.record]}>
      <ToastProvider>
        <AnyPage />
      </ToastProvider>
    </MemoryRouter>,
  );
  writeRecorder({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  await expect.poll(() => usePageNameStore.getState().activity).toBe('Paused');
  expect(page.getByRole('listitem').elements()).toEqual([]);
  useRecorderStore.getState().minimize();
  await expect.element(page.getByText(t('microphone.silencePaused'))).toBeVisible();
  writeRecorder({ phase: 'idle', pauseReason: undefined, minimized: false });
});

test('whoever is on another page or tab learns that the recording has paused by itself', async () => {
  renderElement(
    <MemoryRouter initialEntries={[appRoutes.timeline]}>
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

  const shown: SystemNotification[] = [];
  class SystemNotification {
    static permission = 'granted';
    close = vi.fn();
    constructor(
      readonly title: string,
      readonly options?: NotificationOptions,
    ) {
      shown.push(this);
    }
  }
  vi.stubGlobal('Notification', SystemNotification);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  writeRecorder({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  await expect
    .poll(() => shown)
    .toMatchObject([
      { title: t('microphone.paused'), options: { body: t('microphone.silencePaused') } },
    ]);
  writeRecorder({ phase: 'recording', pauseReason: undefined });
  await expect.poll(() => shown[0]!.close.mock.calls).toHaveLength(1);
  await expect.element(notice).not.toBeInTheDocument();

  // Who pauses it knows.
  writeRecorder({ phase: 'paused' });
  await expect.poll(activity).toBe('Paused');
  expect(page.getByRole('listitem').elements()).toEqual([]);
  expect(shown).toHaveLength(1);
  writeRecorder({ phase: 'idle' });
  await expect.poll(activity).toBe('');
});
