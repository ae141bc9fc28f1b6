/*
 * Checks that a press of "Record" does not start a recording once too much time has passed since
 * it. The same recorder is delayed twice, first while its code loads and then while it asks for
 * the recording capabilities, and both times it has to return to idle with an error. A third press
 * without a delay then records and saves as usual.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';

const recorder = useRecorderStore.getState;

/** Moves the clock forward, as if the device had slept or its network had hung. */
function passTime(minutes: number): void {
  // Only `Date` is faked, so real timers and polling go on. A second call reads the clock that is
  // already faked, so the jumps add up: 2 and then 11 minutes put it 13 minutes ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
}

test('shows an error if "Record" was pressed too long ago, and records only after another press', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const refused = { phase: 'idle', error: t('errors.askedLongAgo') };
  // The recorder's code takes two minutes to load.
  registerRecorderActions(async () => {
    passTime(2);
    return recorderActions;
  });
  await recorder().startRecording();
  expect(recorder()).toMatchObject(refused);

  // Taken before the spy replaces the property, so the delayed request still gets its answer from
  // the real method.
  const { getRealtimeRecordingCapabilities } = managedRecordingApi;
  const ask = vi.spyOn(managedRecordingApi, 'getRealtimeRecordingCapabilities');
  ask.mockImplementationOnce((...asked) => {
    passTime(11);
    return getRealtimeRecordingCapabilities(...asked);
  });
  await recorder().startRecording();
  expect(recorder()).toMatchObject(refused);

  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});
