import { service } from '#base/testing/service.ts';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { t } from '#i18n/texts.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';

const minutes = 60_000;
const identity = {
  title: 'Planning',
  occurredAt: '2026-03-05T10:00:00Z',
  timeZone: 'Europe/Paris',
};
/** The phone has recorded this session for 40 minutes, until the system killed the application. */
const left = {
  sessionId: 'lost',
  active: false,
  state: 'recording',
  durationMs: 0,
  lastSeq: 12_000,
};
installMobileShell({ microphone: 'granted', left: [{ is: left, chunks: [] }] });
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { TestDevice } = await import('#features/continuity/testDevice.ts');
const { refreshSnapshot } = await import('#features/continuity/snapshots.ts');
const { readNativeSessionMetadata, saveNativeSessionMetadata } =
  await import('#features/microphone/native/sessionMetadata.ts');
const { managedRecording } = await import('#features/realtime/transcription.ts');
const { registerRecorderActions } = await import('#features/recorderState/actions.ts');
const { useRecorderStore } = await import('#features/recorderState/recorderStore.ts');
const { recorderActions } = await import('../recorderActions.ts');
const { InterruptedRecordingResumeNotice } =
  await import('../recovery/InterruptedRecordingResumeNotice.tsx');
const { lookupResumableRecording } = await import('../recovery/resumableRecording.ts');
const { runningTake } = await import('../take/take.ts');

registerRecorderActions(async () => recorderActions);
const recorder = useRecorderStore.getState;

test('continues a recording after the sound that the phone has recorded without its page', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(5);
  await device.send();
  await refreshSnapshot(managed);
  // The page was lost after five minutes. The user continued 15 minutes later, and then locked the phone.
  const startedAt = Date.now() - 60 * minutes;
  managed.keep({ startedAt, recordedMs: 5 * minutes, recordedAt: startedAt + 5 * minutes });
  device.socket!.close();
  managed.dispose();
  saveNativeSessionMetadata('lost', {
    ownerId: 1,
    startedAt: new Date(Date.now() - 40 * minutes).toISOString(),
    // The phone has already handed over the first session.
    recordedEarlierMs: 5 * minutes,
    ...identity,
    idempotencyKey: managed.id,
  });

  // The dialog about the lost recording must know how long its user was away.
  const { leftAt, phoneHeardAt } = (await lookupResumableRecording(1))!;
  expect(phoneHeardAt! - leftAt).toBeGreaterThan(39 * minutes);
  expect(Date.now() - phoneHeardAt!).toBeLessThan(minutes);

  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <InterruptedRecordingResumeNotice />
      </ToastProvider>
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: t('recordingResume.resume') }).click();
  await expect.poll(recorder).toMatchObject({ phase: 'recording', error: undefined });
  expect(managedRecording()?.id).toBe(managed.id);
  expect(recorder().elapsed).toBeGreaterThanOrEqual(45 * 60);
  const { sessionId } = runningTake()!.sound!.phone!;
  const running = readNativeSessionMetadata(sessionId!);
  expect(running?.recordedEarlierMs).toBe(45 * minutes);
  // The user has agreed to the sound that the phone had recorded before, but not to what it records from now on.
  expect(readNativeSessionMetadata('lost')?.isWanted).toBe(true);
  expect(running?.isWanted).toBeUndefined();
  await service.reset();
  await useAuthStore.getState().signOut();
});
