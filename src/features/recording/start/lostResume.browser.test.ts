/*
 * Checks what happens to a recording whose page was lost when the user records again.
 * loseRecording makes such a recording with a TestDevice, and startRecording then either continues
 * it or begins a new one. The saved moment id tells that the lost recording was continued, while a
 * different active moment id tells that a new one began. The store, the service and the mocks are
 * shared, so the tests stop what they have started, and the hooks forget lost recordings and undo
 * the mocks.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { declineLostRecordings } from '#features/continuity/opening/lostRecently.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { addTestMember } from '#features/projects/testMember.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { recorderActions } from '../recorderActions.ts';
import { startRecordingContinuityRecovery } from '../recovery/recoveryLoop.ts';
import {
  endResumableLookups,
  finishInterruptedRecording,
  lookupResumableRecording,
} from '../recovery/resumableRecording.ts';
import { runningTake } from '../take/take.ts';
import { takeRecording } from '#features/continuity/takeRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { resume } from '#features/continuity/steps/resume.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { isPrivate } from './isPrivate.ts';

// With spy, the real function stays in place behind the mock. A test can let single calls fail,
// and the other calls do their real work.
vi.mock('#features/continuity/steps/resume.ts', { spy: true });
// beforeEach replaces the answer with true, and mockReset brings the real check back for the tests
// about sharing.
vi.mock('./isPrivate.ts', { spy: true });
registerRecorderActions(async () => recorderActions);

const project = { id: 'sample-tool-library', name: 'Tool library' };
const recorder = useRecorderStore.getState;

beforeEach(() => {
  // Without this, "Record" would continue a recording that an earlier test has lost.
  declineLostRecordings(1);
  // On a busy machine, the real check could reach its timeout and return false.
  vi.mocked(isPrivate).mockResolvedValue(true);
});
// If a test has failed early, its unused mocks must not affect the next test.
afterEach(() => void vi.resetAllMocks().restoreAllMocks());

const signIn = () =>
  useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });

/** Makes a recording whose page was lost while it was running. */
async function loseRecording({ recordedMs = 0, liveOnly = false } = {}): Promise<TestDevice> {
  await service.reset();
  await signIn();
  const device = new TestDevice();
  if (liveOnly) device.managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(5);
  await device.send();
  await refreshSnapshot(device.managed);
  // The tests recognise the lost recording by its moment id, so the id must be known before the
  // device is gone.
  expect(device.managed.kept.momentId).toBeDefined();
  // A test can store more recorded time here than the service has received as sound.
  device.managed.keep({ recordedMs });
  // The device goes away without asking for a stop, as a lost page does, so the recording remains
  // open and can be continued.
  device.socket!.close();
  device.managed.dispose();
  return device;
}

test('ends an earlier recording that can no longer be reached, and begins a new one', async () => {
  const { id } = (await loseRecording()).managed;

  const lost = new Error('The connection was lost');
  // Two failures are needed, because a start tries once more after the first one. Only then does
  // it give up the earlier recording.
  vi.mocked(resume).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  // If the service has missed the stop, the recovery sends it again.
  onTestFinished(startRecordingContinuityRecovery(1));
  // Asks the service and not this page's own state, because the earlier recording must also end
  // there. The new one is already running by then, so the answer is polled.
  const stateThere = async () =>
    (await managedRecordingApi.getRealtimeRecording(id)).snapshot!.state;
  await expect.poll(stateThere).toBe(RecordingState.STOPPED);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test.each<[string, (momentId: number) => Promise<unknown>]>([
  [
    'is in a project with other members',
    async (id) => {
      await addTestMember(project.id);
      await projectRecordingsApi.addToProject(project, [id]);
    },
  ],
  [
    'is shared by a link while it runs',
    (id) => shareApi.createShare(id, { content_mode: 'follow_recording' }),
  ],
  [
    'has links that the service cannot list',
    () => service.script('GET /moments/*/shares', { status: 503 }, 9),
  ],
])('"Record" does not continue a lost recording that %s', async (_, share) => {
  const { momentId } = (await loseRecording()).managed.kept;
  await share(momentId!);
  // From here the real check decides. With the mocked answer, the lost recording would be
  // continued in all three cases.
  vi.mocked(isPrivate).mockReset();
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  // The id arrives some time after the start. Without this wait, undefined would pass the next
  // check as a different id.
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  expect(recorder().activeMomentId).not.toBe(momentId);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

/** Begins a lookup of lost recordings that the service leaves unanswered. */
async function lookUpInVain(): Promise<void> {
  const read = vi.spyOn(managedRecordingApi, 'getRealtimeRecording');
  // Only the first call hangs, and later ones reach the service. The promise never resolves and
  // rejects only when its signal is aborted, so it lasts until somebody ends the lookup.
  read.mockImplementationOnce(
    (_id, _operation, signal) =>
      new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  );
  // Not awaited, because the lookup does not end by itself. The catch keeps its later abort from
  // counting as an unhandled rejection.
  lookupResumableRecording(useAuthStore.getState().user!.id).catch(() => {});
  // The caller must meet a lookup that is already waiting, so this returns only after the request
  // was made.
  await expect.poll(() => read.mock.calls).toHaveLength(1);
}

test('another window can continue a lost recording while this one waits for an answer about it', async () => {
  const { id } = (await loseRecording()).managed;
  await lookUpInVain();
  // Stands for the other window. It must get the recording although the lookup above has not
  // finished.
  const taken = await takeRecording(useAuthStore.getState().user!.id, { id });
  expect(taken?.id).toBe(id);
  taken!.dispose();
  // Ends the lookup that is still waiting, so that it does not reach into the next test.
  await endResumableLookups();
});

test('a new recording does not wait for a lookup of lost recordings that the service leaves unanswered', async () => {
  const device = await loseRecording();
  await lookUpInVain();
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  // The same moment id shows that the start has still found and continued the lost recording, and
  // has not just skipped the search.
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
});

test('continues an earlier recording even if the service refuses the first connections', async () => {
  const device = await loseRecording();
  await service.script('GET /ws/realtime/transcribe', { close: 1013 }, 4);
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
});

test('continues an earlier recording even if the service is unreachable for a short time', async () => {
  const device = await loseRecording();
  // The failures end after a time and not after a number of calls, so the start has to keep asking
  // for 800 ms, however often that is.
  const back = Date.now() + 800;
  // Taken before the spy replaces it, because the mock would otherwise call itself.
  const { getRealtimeRecording } = managedRecordingApi;
  vi.spyOn(managedRecordingApi, 'getRealtimeRecording').mockImplementation(async (...asked) => {
    if (Date.now() < back) throw new Error('The connection was lost');
    return getRealtimeRecording(...asked);
  });
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
});

test('the file of a continued recording is sorted behind the earlier one, even if the clock was set back', async () => {
  // Two hours after the page was loaded. If that was at 10:00, the lost recording is made at
  // 12:00, and after mockRestore the clock shows about 10:00 again.
  const earlier = performance.timeOrigin + 7_200_000;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(earlier);
  await loseRecording();
  clock.mockRestore();

  await recorder().startRecording();
  const { copies, identity } = runningTake()!;
  const earlierName = recordingFileName(new Date(earlier), identity);
  // Strings are compared character by character, as in a list of files sorted by name. A name made
  // from the plain clock time would come first here.
  expect(copies!.pieces!.copy.filename > earlierName).toBe(true);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('places new words behind a part that was recorded without live sound', async () => {
  const device = await loseRecording({ recordedMs: 20_000, liveOnly: true });
  await recorder().startRecording();
  // While there is no managed recording, Number(undefined) gives NaN, which is not greater than
  // anything, so the poll goes on. The new segment has to begin behind the 20,000 ms that were
  // stored as recorded.
  await expect.poll(() => Number(channel.managed?.segment.mediaStartMs)).toBeGreaterThan(20_000);
  await expect.poll(() => channel.managed?.liveEdgeRequired).toBe(false);
  const { elapsed } = recorder();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
  const { moment } = await momentsApi.getMoment(device.managed.kept.momentId!);
  // The earlier part must not be counted twice. With 20 seconds from before and an elapsed time of
  // 25, the limit is 35, and a doubled part would give about 45.
  expect(moment.duration_sec).toBeLessThan(elapsed + 10);
});

test('records at once what is said after "Continue", and transcribes it as soon as the service is ready', async () => {
  const { managed } = await loseRecording({ liveOnly: true });
  // The service answers four seconds late, which leaves time to record before it is ready.
  await service.script('POST /realtime/recordings:attach', { delayMs: 4000 });
  await recorder().startRecording({ continuedId: managed.id });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  // Shows that the delay is still in effect: the recorder is running although the connection has
  // not begun.
  expect(channel.connection.isStarted).toBe(false);
  const { elapsed } = recorder();
  // The transcribed sound is placed behind the sound that only the file has.
  const transcribedFrom = () => Number(channel.managed?.segment.mediaStartMs) / 1000;
  // What is said during the delay is only in the file, so the transcribed part must begin later
  // than the time shown right after the start. With 1 second elapsed, it has to begin after second
  // 3. The timeout must be longer than the delay.
  await expect.poll(transcribedFrom, { timeout: 15_000 }).toBeGreaterThan(elapsed + 2);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(managed.kept.momentId);
});

test('saves a continued recording whose device has slept before the service was ready', async () => {
  const { managed } = await loseRecording({ liveOnly: true });
  await service.script('POST /realtime/recordings:attach', { delayMs: 4000 });
  await recorder().startRecording({ continuedId: managed.id });
  // Kept from before the spy on Date.now, which needs the real clock to add its 11 minutes to.
  const { now } = Date;
  const { getRealtimeRecording } = managedRecordingApi;
  vi.spyOn(managedRecordingApi, 'getRealtimeRecording').mockImplementationOnce(async (...asked) => {
    const response = await getRealtimeRecording(...asked);
    // The clock jumps only once this answer is there, while the attachment is still to come. The
    // next piece of sound then seems to follow a gap of 11 minutes, which the recorder takes for
    // sleep and answers with a pause.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 11 * 60_000);
    return response;
  });
  await expect.poll(recorder).toMatchObject({ phase: 'paused' });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(managed.kept.momentId);
});

test('continues an earlier recording at the second attempt, and does not leave it paused', async () => {
  const device = await loseRecording();

  // The first attempt fails after its pause, so the second one finds the recording paused at the service.
  vi.mocked(resume).mockClear().mockRejectedValueOnce(new Error('The connection was lost'));
  await recorder().startRecording();
  // One call was rejected and the second did its real work, because the rejection was queued for a
  // single call.
  expect(resume).toHaveBeenCalledTimes(2);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
});

test.each([
  ['knows of the pause', true],
  ['does not know of the pause yet', false],
])(
  'continues a lost recording that was paused only if the user chooses it, when the service %s',
  async (_, isHeard) => {
    await service.reset();
    await signIn();
    const device = new TestDevice();
    const { managed } = device;
    await device.connect();
    await device.record(15);
    await device.send();
    if (isHeard) {
      // The pause is completed at the service before the page is lost: seal needs the control that
      // was requested, and the wait ends when the service reports the state. In the other case,
      // only the device has noted the pause.
      const pause = await requestControl(managed, RecordingControlAction.PAUSE);
      await seal(managed, pause);
      await waitForSnapshot(managed, ({ state }) => state === RecordingState.PAUSED);
    } else managed.keepIfChanged({ captureIntent: 'paused' });
    device.socket!.close();
    managed.dispose();

    const userId = useAuthStore.getState().user!.id;
    // The lookup must report the pause in both cases, whether the service knows of it or only the
    // device does.
    expect(await lookupResumableRecording(userId)).toMatchObject({ paused: true });
    // No recording is chosen here, so the paused one must be left alone. An elapsed time of 0 and
    // another moment id show that a new one began.
    await recorder().startRecording();
    expect(recorder()).toMatchObject({ phase: 'recording', elapsed: 0, error: undefined });
    await expect.poll(() => recorder().activeMomentId).toBeDefined();
    expect(recorder().activeMomentId).not.toBe(managed.kept.momentId);
    recorder().stopRecording();
    await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });

    // The paused recording must have outlasted the new one, and its id now chooses it.
    await recorder().startRecording({ continuedId: managed.id });
    expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
    // Read right after the start, so these seconds come from the earlier part. The poll below then
    // shows that the time goes on from there.
    expect(recorder().elapsed).toBeGreaterThanOrEqual(3);
    await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(5);
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBe(managed.kept.momentId);
  },
);

test('shows that a new recording begins if the chosen one was ended in another window', async () => {
  const { managed } = await loseRecording();
  // Ends the recording as another window would, so the id given to the start below can no longer
  // be continued.
  await finishInterruptedRecording(useAuthStore.getState().user!.id, managed.id);
  await recorder().startRecording({ continuedId: managed.id });
  const told = t('errors.earlierRecordingLeft');
  // The error is only a message here: the start has succeeded, and the new recording is running.
  expect(recorder()).toMatchObject({ phase: 'recording', error: told });
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('saves a continued recording even if it ends before another word', async () => {
  const device = await loseRecording();
  await recorder().startRecording();
  // Stopped without a wait, so that the continued part may have no words of its own. It must still
  // be saved under the earlier moment.
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBe(device.managed.kept.momentId);
  expect(recorder().finishError).toBeUndefined();
});
