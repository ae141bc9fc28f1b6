/*
 * Checks which toasts, page activity texts and system notifications follow from the state of the
 * recorder, without recording anything. A small page mounts the hooks under test, and the tests
 * write states straight into the recorder store and poll what appears. That store is shared by all
 * tests here, so a test sets back the fields that would show up in the next one.
 */
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useUnopenedRecording } from './unopenedRecording.ts';
import { useRecorderMessages } from './useRecorderMessages.ts';
import { useRecordingTitle } from './useRecordingTitle.ts';

/**
 * Renders nothing itself: what the tests see comes from the toast provider around it and from the
 * stores that the hooks write to.
 */
function AnyPage() {
  useRecorderMessages(false);
  useRecordingTitle();
  return null;
}

const openPage = (path: string) =>
  renderElement(
    <MemoryRouter initialEntries={[path]}>
      <ToastProvider>
        <AnyPage />
      </ToastProvider>
    </MemoryRouter>,
  );

test('shows no toast about a pause while the live view of a phone is open', async () => {
  await page.viewport(390, 844);
  openPage(appRoutes.record);
  writeRecorder({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  // The wait for the activity text proves that the hooks have handled the pause. Without it, the
  // check for no toasts could pass merely because nothing has been rendered yet.
  await expect.poll(() => usePageNameStore.getState().activity).toBe('Paused');
  expect(page.getByRole('listitem').elements()).toEqual([]);
  // Only the view changes here, not the pause, so the message was held back by the open live view
  // and not dropped.
  useRecorderStore.getState().minimize();
  await expect.element(page.getByText(t('microphone.silencePaused'))).toBeVisible();
  writeRecorder({ phase: 'idle', pauseReason: undefined, minimized: false });
});

test('a closed message about missing sound stays closed after a visit to the live view', async () => {
  openPage(appRoutes.record);
  writeRecorder({ phase: 'recording', error: 'A minute is missing', minimized: true });
  await expect.element(page.getByText('A minute is missing')).toBeVisible();
  await page.getByRole('button', { name: t('common.close') }).click();
  writeRecorder({ minimized: false });
  await expect.poll(() => page.getByRole('listitem').elements()).toEqual([]);
  writeRecorder({ minimized: true });
  // A toast that wrongly came back would need a moment to render, so the check for its absence
  // waits for a frame.
  await new Promise(requestAnimationFrame);
  expect(page.getByRole('listitem').elements()).toEqual([]);
  // Closing applies to the message that was closed: a new text counts as a new message and is
  // shown.
  writeRecorder({ error: 'Two minutes are missing' });
  await expect.element(page.getByText('Two minutes are missing')).toBeVisible();
  writeRecorder({ phase: 'idle', error: undefined, minimized: false });
});

test('shows on every page why sound is missing, until it is back', async () => {
  openPage(appRoutes.timeline);
  const activity = () => usePageNameStore.getState().activity;
  // A closed toast stays in the document for a while, marked with `data-leaving`, and must not
  // count as shown.
  const said = () =>
    page
      .getByRole('listitem')
      .elements()
      .filter((toast) => !toast.hasAttribute('data-leaving'))
      .map(({ textContent }) => textContent);
  // Another application uses the microphone when the user wants to continue. When the user closes this message, the one
  // about the pause isn't shown, either.
  const pauseReason = RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE;
  writeRecorder({ phase: 'paused', pauseReason, error: t('errors.micBusy') });
  await expect.poll(said).toEqual([t('errors.micBusy')]);
  await page.getByRole('button', { name: t('common.close') }).click();
  await expect.poll(() => page.getByRole('listitem').elements()).toEqual([]);
  // Closing the toast during a recording hides only the toast. The error stays in the store,
  // unlike the one of a failed start, which closing removes.
  expect(useRecorderStore.getState().error).toBe(t('errors.micBusy'));
  writeRecorder({
    phase: 'recording',
    pauseReason: undefined,
    error: undefined,
    liveError: 'Live words are missing',
  });
  // `liveError` is set at this point, and still no toast may appear for it.
  await expect.poll(said).toEqual([]);
  writeRecorder({ isSoundSuspended: true });
  await expect.poll(said).toEqual([t('microphone.noSound')]);
  expect(activity()).toBe(t('record.dockNoSound'));
  // Lost system audio has a toast of its own, with a button that shares the sound again.
  writeRecorder({ isSoundSuspended: false, restoreSystemAudio: async () => {} });
  await expect.poll(activity).toBe(t('record.dockMicrophoneOnly'));
  // With the system audio lost, the microphone is the only source left. Muting it leaves no sound
  // at all, so the activity text changes from "microphone only" to "no sound", but no toast is
  // added.
  writeRecorder({ isMuted: true });
  await expect.poll(activity).toBe(t('record.dockNoSound'));
  await expect.poll(said).toEqual([]);
  writeRecorder({
    phase: 'idle',
    restoreSystemAudio: undefined,
    isMuted: false,
    liveError: undefined,
  });
});

test('no longer calls the last recording saved once the next one runs, which may not be', async () => {
  openPage(appRoutes.record);
  const savedId = () => useUnopenedRecording.getState().momentId;
  writeRecorder({ lastSound: { momentId: 7 } });
  await expect.poll(savedId).toBe(7);
  writeRecorder({ phase: 'recording' });
  await expect.poll(savedId).toBeUndefined();
  writeRecorder({ phase: 'idle', lastSound: undefined });
});

test('shows why a recording did not begin until the user closes the message', async () => {
  openPage(appRoutes.record);
  const notice = page.getByText('The service is away');
  // The phase stays idle, as it does after a start that has failed.
  writeRecorder({ error: 'The service is away' });
  await expect.element(notice).toBeVisible();
  // Clearing an idle recorder must leave the error alone, or the message would vanish before the
  // user has read it.
  useRecorderStore.getState().clearIfIdle();
  await page.getByRole('button', { name: t('common.close') }).click();
  await expect.element(notice).not.toBeInTheDocument();
  expect(useRecorderStore.getState().error).toBeUndefined();
});

test('shows on other pages and in other tabs that the recording has paused by itself', async () => {
  openPage(appRoutes.timeline);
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
  // Stands in for the browser's notifications: it records each one that is made, and its `close`
  // is a spy, so the test can see when a notification is withdrawn.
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
  // Makes the page look like a tab in the background, which lasts until the end of the test.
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

  // A user who pauses the recording needs no message about it.
  writeRecorder({ phase: 'paused' });
  await expect.poll(activity).toBe('Paused');
  expect(page.getByRole('listitem').elements()).toEqual([]);
  // The page still counts as hidden, so the missing second notification is due to the pause having
  // no `pauseReason`.
  expect(shown).toHaveLength(1);
  writeRecorder({ phase: 'idle' });
  await expect.poll(activity).toBe('');
});
