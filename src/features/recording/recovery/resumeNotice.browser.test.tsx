import { service } from '#base/testing/service.ts';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { shareApi } from '#models/shares/api.ts';
import { t } from '#i18n/texts.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { InterruptedRecordingResumeNotice } from './InterruptedRecordingResumeNotice.tsx';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { recorderActions } from '../recorderActions.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

test('continues a lost recording as a private one, even if a session was chosen before, and warns about its readers', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const device = new TestDevice();
  await device.connect();
  await device.record(10);
  await device.send();
  await refreshSnapshot(device.managed);
  const { momentId } = device.managed.kept;
  device.socket!.close();
  device.managed.dispose();
  recorder().setConferenceTarget({
    conference_id: 1,
    conference_slug: 'spring',
    conference_name: 'Spring',
    session_id: 2,
    session_title: 'Opening',
    venue_id: 3,
  });

  await shareApi.createShare(momentId!, { content_mode: 'follow_recording' });
  // The service may be unreachable when the page is opened.
  await service.script('GET /realtime/recordings/*', { status: 503 });
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <InterruptedRecordingResumeNotice />
      </ToastProvider>
    </MemoryRouter>,
  );
  await expect.element(page.getByText(t('recordingResume.shared'))).toBeVisible();
  await page.getByRole('button', { name: t('recordingResume.resume') }).click();
  await expect.poll(recorder).toMatchObject({ phase: 'recording', error: undefined });
  expect(recorder()).toMatchObject({ activeMomentId: momentId, conferenceTarget: undefined });
  const { elapsed } = recorder();
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(elapsed + 2);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(momentId);
});
