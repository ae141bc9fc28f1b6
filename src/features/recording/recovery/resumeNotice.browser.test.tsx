/*
 * Browser tests of two dialogs about an unfinished recording: one whose page was lost, and one
 * that has been paused for long. Each test first calls a helper that signs in and brings a
 * recording into the needed state, then renders one dialog, presses its buttons or dispatches
 * window events, and reads the outcome from the recorder store. That store is shared by the whole
 * module, so a recording that a test has running is stopped or finished before the test ends.
 */
import { service } from '#base/testing/service.ts';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { abortableDelay } from '#base/abortable.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { shareApi } from '#models/shares/api.ts';
import { t } from '#i18n/texts.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { InterruptedRecordingResumeNotice } from './InterruptedRecordingResumeNotice.tsx';
import { LongPauseNotice } from './LongPauseNotice.tsx';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { recorderActions } from '../recorderActions.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';

registerRecorderActions(async () => recorderActions);

/**
 * Kept as a function, because a state object that was read earlier does not change with the store.
 * It can be given to expect.poll as it is, which then reads fresh state on each try.
 */
const recorder = useRecorderStore.getState;

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

const signIn = async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
};

const render = (notice: ReactNode) =>
  renderElement(
    <MemoryRouter>
      <ToastProvider>{notice}</ToastProvider>
    </MemoryRouter>,
  );

/** Makes a recording whose page was lost while it was running. Returns its moment. */
async function loseRecording(): Promise<number> {
  await signIn();
  const device = new TestDevice();
  await device.connect();
  await device.record(1);
  await device.send();
  await refreshSnapshot(device.managed);
  const { momentId } = device.managed.kept;
  // The connection is dropped without a request to stop, so the recording stays one that can be
  // continued. The sound sent above matters too, because a recording without any sound is not
  // offered.
  device.socket!.close();
  device.managed.dispose();
  // The test device records 200 ms of sound in no time. Wait until this sound lies in the past.
  await abortableDelay(200);
  return momentId!;
}

test('continues a lost recording as a private one, even if a session was chosen before, and warns about its readers', async () => {
  const momentId = await loseRecording();
  recorder().setConferenceTarget({
    conference_id: 1,
    conference_slug: 'spring',
    conference_name: 'Spring',
    session_id: 2,
    session_title: 'Opening',
    venue_id: 3,
  });

  // The share must exist before the dialog is rendered, since its readers are what the warning is
  // about.
  await shareApi.createShare(momentId, { content_mode: 'follow_recording' });
  // The service may be unreachable when the page is opened.
  await service.script('GET /realtime/recordings/*', { status: 503 });
  render(<InterruptedRecordingResumeNotice />);
  await expect.element(page.getByText(t('recordingResume.shared'))).toBeVisible();
  await page.getByRole('button', { name: t('recordingResume.resume') }).click();
  await expect.poll(recorder).toMatchObject({ phase: 'recording', error: undefined });
  expect(recorder()).toMatchObject({ activeMomentId: momentId, conferenceTarget: undefined });
  // This number stays fixed while the poll below reads the store again, so the check passes only
  // if the time really advances after resuming.
  const { elapsed } = recorder();
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(elapsed + 2);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(momentId);
});

test('a recording that is started from the tray while the dialog is open does not continue the lost one', async () => {
  const momentId = await loseRecording();
  render(<InterruptedRecordingResumeNotice />);
  const finish = page.getByRole('button', { name: t('recordingResume.finish') });
  await expect.element(finish).toBeVisible();
  // The dialog stays open and none of its buttons is pressed, so this start must create a moment
  // of its own.
  await recorder().startRecording();
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  expect(recorder().activeMomentId).not.toBe(momentId);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
  // The lost recording must still be on offer once the other one is saved.
  await expect.element(finish).toBeVisible();
});

/** Starts a recording, and pauses it for eleven minutes. */
async function pauseForLong() {
  await signIn();
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  recorder().pauseRecording();
  // Take the real function before the spy replaces it. If the mock called Date.now itself, it
  // would call itself without end.
  const { now } = Date;
  // The clock is shifted by 660,000 ms but keeps running. The pause has to come first, so that it
  // seems to have begun eleven minutes ago.
  const later = vi.spyOn(Date, 'now').mockImplementation(() => now() + 11 * 60_000);
  onTestFinished(() => void later.mockRestore());
  // A locator searches only when it is used, so it can be made before the dialog is rendered.
  return { now, later, warning: page.getByText(t('recordingResume.shared')) };
}

test('says after a long pause who reads along, and lets the user continue', async () => {
  const { now, later, warning } = await pauseForLong();
  const listShares = vi.spyOn(shareApi, 'listShares');
  render(<LongPauseNotice />);
  // Wait for the answer about the shares first. Otherwise the next check would pass merely because
  // nothing had loaded yet.
  await expect.poll(() => listShares.mock.settledResults).toMatchObject([{ type: 'fulfilled' }]);
  await expect.element(warning).not.toBeInTheDocument();

  await shareApi.createShare(recorder().activeMomentId!, { content_mode: 'follow_recording' });
  // The share was made after the dialog had asked, and the focus event makes it look again.
  window.dispatchEvent(new Event('focus'));
  await expect.element(warning).toBeVisible();
  const resume = page.getByRole('button', { name: t('recordingResume.resume') });
  await expect.element(resume).toHaveAttribute('data-variant', 'primary');
  // In the evening, the dialog is still open.
  later.mockImplementation(() => now() + 5 * 60 * 60_000);
  window.dispatchEvent(new Event('focus'));
  const finish = page.getByRole('button', { name: t('recordingResume.finish') });
  await expect.element(finish).toHaveAttribute('data-variant', 'primary');
  await resume.click();
  await expect.poll(() => recorder().phase).toBe('recording');
  await expect.element(warning).not.toBeInTheDocument();
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('says after a long pause that the members of a project read along, even if the service does not respond', async () => {
  const { warning } = await pauseForLong();
  const project = { id: 'sample-tool-library', name: 'Tool library' };
  // Remembered under the key of the running recording, so the warning can appear although the
  // request for projects fails.
  recordingProjects(accessTokenUserId()!).remember(recorder().recordingKey!, project);
  await service.script('GET /projects', { status: 503 }, 99);
  render(<LongPauseNotice />);
  await expect.element(warning).toBeVisible();
  await page.getByRole('button', { name: t('recordingResume.finish') }).click();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});
