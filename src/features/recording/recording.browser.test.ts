/*
 * Runs the recorder in a browser with a microphone and a test service whose answers can be
 * scripted, held back or cut off. The tests act through the recorder store, as the interface does,
 * and then poll three places: the store for what the user sees, `managedRecording()` for what the
 * service knows, and `runningTake()` for the sound on the device. The service is reset before each
 * test but the recorder is not, so a test that begins a recording also brings it to an end.
 */
import { hearAlone } from '#base/hearAlone.ts';
import { randomUuid } from '#base/random.ts';
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { withContinuityDatabase } from '#features/continuity/device/continuityDatabase.ts';
import { capturedUntilMs } from '#features/continuity/lostRecording.ts';
import { managedRecording } from '#features/realtime/transcription.ts';
import { runSlowRecoveryNow } from '#features/realtime/channel/slowRecoveryPlan.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { create } from '#schema/runtime.ts';
import {
  RecordingControlAction,
  RecordingControlPhase,
  RecordingControlSchema,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { t } from '#i18n/texts.ts';
import { resetSession } from '#transport/session/generation.ts';
import { recordingCount } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { recorderActions } from './recorderActions.ts';
import { lookupResumableRecording } from './recovery/resumableRecording.ts';
import { runningTake } from './take/take.ts';

// Registered at module level, so that the actions are in place before the first test calls them
// through the store.
registerRecorderActions(async () => recorderActions);

/**
 * This is the getter and not a state: each call reads the current state, which is why
 * `expect.poll(recorder)` works. Values taken out of a result, such as `elapsed`, stay as they
 * were at that moment.
 */
const recorder = useRecorderStore.getState;
/**
 * The request that tells the service to pause or to continue. Tests fail, delay or hold it to
 * separate what happens on the device from what the service has confirmed.
 */
const controlCall = 'POST /realtime/recordings:control';
const signIn = () =>
  useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

// The order matters: spies and scripted failures that a test has left behind must be gone before
// the sign-in, which needs the real functions and a service that answers.
beforeEach(async () => {
  vi.restoreAllMocks();
  await service.reset();
  await signIn();
});

/**
 * `seconds` is a total for the whole recording and not a span to add. To record two more seconds,
 * callers pass `elapsed + 2`. A take with copies must be running.
 */
async function recordUntil(seconds: number): Promise<void> {
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(seconds);
  // On a busy device, the first sound may arrive late.
  await expect.poll(() => runningTake()!.copies!.capturedBytes).toBeGreaterThan(0);
}

/**
 * Checks the phase right here, so that a failed start shows up as such and not as a timeout in a
 * later poll.
 */
async function begin(): Promise<void> {
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
}

async function audioOf(momentId: number) {
  const { moment, sources } = await momentsApi.getMoment(momentId);
  return { moment, audio: sources.filter(({ type }) => type === 'audio') };
}

test('pauses media that play on the page when a recording begins, and when it continues', async () => {
  const player = new Audio();
  const pause = vi.spyOn(player, 'pause');
  hearAlone(player);
  await begin();
  expect(pause).toHaveBeenCalledOnce();
  recorder().pauseRecording();
  // The player takes the sound again during the pause, so that continuing has something to
  // silence. The count then goes from 1 to 2.
  hearAlone(player);
  await recorder().resumeRecording();
  expect(pause).toHaveBeenCalledTimes(2);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('two presses on "Record" start one recording', async () => {
  // Earlier tests have raised the counter too, so only the difference counts: from 4 it must go to
  // 5, and 6 would mean that both presses had started a recording.
  const count = recordingCount();
  await Promise.all([recorder().startRecording(), recorder().startRecording()]);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  expect(recordingCount()).toBe(count + 1);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('transcribes speech during the recording, and saves it with its sound but without the pauses', async () => {
  await begin();
  await recordUntil(2);

  recorder().pauseRecording();
  expect(recorder()).toMatchObject({ phase: 'paused' });
  const { elapsed } = recorder();
  await new Promise((resolve) => setTimeout(resolve, 3000));
  expect(recorder().elapsed).toBe(elapsed);
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await recordUntil(elapsed + 2);
  // Words may still be in the partial segment when the test looks, so it is read together with the
  // finished ones. A missing partial segment adds only an empty text.
  const written = () => {
    const { segments, partialSegment } = recorder();
    return [...segments, partialSegment].map((line) => line?.text).join();
  };
  await expect.poll(written).toContain('This is');

  const { elapsed: length } = recorder();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  const { moment, audio } = await audioOf(recorder().lastSavedMomentId!);
  expect(audio).toHaveLength(1);
  // The pause lasted at least 3 seconds. With 4 seconds of recorded sound, a moment that included
  // the pause would last about 7, which is not less than 4 + 3.
  expect(moment.duration_sec).toBeLessThan(length + 3);
  await expect
    .poll(recorder)
    .toMatchObject({ saving: false, localCommitPending: false, finishError: undefined });
});

test('a recording begins even if the service fails once at the start', async () => {
  // Without a count, a script answers a single request, so the next attempt gets the service's
  // normal answer.
  await service.script('GET /realtime/recordings:capabilities', { status: 503 });
  await begin();
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('keeps the recording of a user who signs out on the device until they come back', async () => {
  await begin();
  await recordUntil(3);
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  // The id is read before the sign-out, which clears it from the store; the test needs it later to
  // find the moment again.
  const momentId = recorder().activeMomentId!;
  await useAuthStore.getState().signOut();
  expect(recorder()).toMatchObject({ phase: 'idle', elapsed: 0, activeMomentId: undefined });
  // The sign-out may return before the copy on the device is complete. Signing in earlier would
  // test a copy that is still being written.
  await expect.poll(() => recorder().localCommitPending).toBe(false);

  await signIn();
  // The sign-out has ended the recording, so the user isn't asked whether to continue it.
  expect(await lookupResumableRecording(useAuthStore.getState().user!.id)).toBeUndefined();
  // Exactly one source: the sound has to arrive after the return of the user, and it must not
  // arrive twice.
  await expect.poll(async () => (await audioOf(momentId)).audio).toHaveLength(1);
});

test('a recording whose moment was deleted elsewhere continues on this device, and shows this to its user', async () => {
  await begin();
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  await momentsApi.deleteMoment(recorder().activeMomentId!);
  // The message is in `liveError` and not in `error`, because only the service's side is lost: the
  // phase stays `recording`, and pausing and continuing still work.
  await expect.poll(() => recorder().liveError).toBe(t('errors.recordingDeleted'));
  expect(recorder().phase).toBe('recording');
  recorder().pauseRecording();
  await expect.poll(() => recorder().phase).toBe('paused');
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  // The user can now save the sound as a new recording.
  const finishError = t('recordingRecovery.attachmentUnavailable');
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false, finishError });
});

test('assigns a recording to its user even if their account is still loading', async () => {
  const { user, loadMe } = useAuthStore.getState();
  // Only the loaded account is removed; the session itself stays signed in. The owner must
  // therefore be found without the user in the store, and `user` keeps the id to compare with.
  useAuthStore.setState({ user: null });
  await begin();
  expect(runningTake()!.request.ownerId).toBe(user!.id);
  await loadMe();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('a recording without sound does not delay a sign-out', async () => {
  await begin();
  // Stops at once, so that there may be no sound to store. A sign-out that waited for such sound
  // would hang in the next line.
  recorder().stopRecording();
  await useAuthStore.getState().signOut();
  await expect.poll(() => recorder().localCommitPending).toBe(false);
});

test('does not record a user who signs out right after the click', async () => {
  const { mediaDevices } = navigator;
  // The spy below replaces the method, so the real one is kept first. It is bound because
  // `getUserMedia` only works when called on its `mediaDevices`.
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const openMicrophone = vi
    .spyOn(mediaDevices, 'getUserMedia')
    .mockImplementationOnce(async (wanted) => {
      // The click is handled before anything else happens.
      await undefined;
      resetSession();
      return open(wanted);
    });
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'idle', error: undefined });
  // The spy's first result is the promise that it returned, so this waits for the real stream. The
  // stream arrives after the session has ended, and its track must be stopped although no
  // recording ever used it.
  const stream: MediaStream = await openMicrophone.mock.results[0]!.value;
  await expect.poll(() => stream.getTracks()[0]!.readyState).toBe('ended');
});

test.each([
  ['closing the page', () => window.dispatchEvent(new Event('pagehide'))],
  ['a stop from the tray menu', () => recorder().stopRecording()],
])('%s cancels the start without an error, and closes the microphone', async (_, leave) => {
  // Holding this answer stops the start halfway: the microphone opens, but the recording can't
  // begin. That is the moment in which each case leaves.
  await service.hold('GET /realtime/recordings:capabilities');
  const start = recorder().startRecording({ startNew: true });
  await expect.poll(() => runningTake()?.sound).toBeDefined();
  // The stream is taken before `leave`, because the take may be gone afterwards, and the test
  // still has to see that its tracks have ended.
  const { stream } = runningTake()!.sound!;
  leave();
  // The held answer is let go before the wait for `start`, which might otherwise never finish. The
  // late answer must not revive the cancelled recording.
  await service.release();
  await start;
  expect(recorder()).toMatchObject({ phase: 'idle', error: undefined });
  expect(stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended']);
});

test('pauses when the page is closed, but does not store this as a wish of the user', async () => {
  await begin();
  await recordUntil(1);
  // `kept` is the live record and not a copy, so later reads see its changes. Its `captureIntent`
  // is a wish of the user that the service has not confirmed yet, and is undefined when nothing is
  // outstanding.
  const { kept } = managedRecording()!;
  window.dispatchEvent(new Event('pagehide'));
  expect(recorder().phase).toBe('paused');
  expect(kept.captureIntent).toBeUndefined();

  // With the answer held, the wish to continue stays unconfirmed, so the second `pagehide` arrives
  // while it is still stored. The phase goes back to paused, but the wish must remain `active`.
  await service.hold(controlCall);
  const goingOn = recorder().resumeRecording();
  await expect.poll(() => kept.captureIntent).toBe('active');
  window.dispatchEvent(new Event('pagehide'));
  await goingOn;
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false });
  expect(kept.captureIntent).toBe('active');
  await service.release();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('shows why the service has refused a recording, and lets the user decide about it', async () => {
  await begin();
  await recordUntil(2);
  // Refuses often enough that repeated attempts fail too, so the upload can't succeed behind the
  // test's back.
  await service.script('POST /moments/*/sources', { status: 400 }, 20);
  recorder().stopRecording();
  await expect.poll(() => recorder().finishError).toBeTruthy();
  const { items } = useRecordingUploadRecoveryNotices.getState();
  // The notice must tell the same story as the recorder: the copy is durable, its upload has
  // failed, and the reason is the one shown at the end of the recording.
  const left = { durable: true, status: 'failed', lastError: recorder().finishError };
  expect(items).toContainEqual(expect.objectContaining(left));
  expect(recorder().lastSavedMomentId).toBeUndefined();
});

test.each([undefined, 'service'] as const)(
  'removes the error about a refused pause when the recording is saved (ended by: %s)',
  async (cause) => {
    await begin();
    await recordUntil(1);
    const refusal = { status: 400, body: { code: 'REFUSED' } };
    // A status of 400 is a refusal that reaches the user as an error. A failure with status 500 is
    // repeated silently, as a later test shows.
    await service.script(controlCall, refusal, 3);
    recorder().pauseRecording();
    await expect.poll(() => recorder().error).toBeTruthy();
    recorder().stopRecording(cause);
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
    expect(recorder().error).toBeUndefined();
  },
);

test.each([
  [
    'the service refuses to continue',
    async () => {
      const refusal = { status: 400, body: { code: 'REFUSED' } };
      await service.script(controlCall, refusal);
    },
    'microphone.stillPaused',
  ],
  [
    'another window has taken over',
    async () => managedRecording()!.dispose(new DOMException('Lost', 'AbortError')),
    'errors.recordingElsewhere',
  ],
] as const)('a recording that %s stays paused, and shows why', async (_, lose, reason) => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  // Waits until the service has confirmed the pause. Otherwise the refusal that `lose` scripts for
  // one control request could hit the pause instead of the attempt to continue.
  await expect.poll(() => recorder().pausing).toBe(false);
  await lose();
  await recorder().resumeRecording();
  await expect.poll(() => recorder().pausing).toBe(false);
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false, error: t(reason) });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('repeats a pause that has failed at the service, without an error for the user', async () => {
  await begin();
  await recordUntil(1);
  await service.script(controlCall, { status: 500 });
  const errors = new Set<string | undefined>();
  // Collects every value that `error` takes, because a poll could miss a message that shows only
  // briefly. The set must end up as `[undefined]`: the state did change, and never with an error.
  const unwatch = useRecorderStore.subscribe(({ error }) => errors.add(error));
  recorder().pauseRecording();
  await expect.poll(() => managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  unwatch();
  expect([...errors]).toEqual([undefined]);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test.each([
  ['after the microphone is open', false],
  ['while the microphone opens', true],
])(
  'a paused recording continues after a second, and is transcribed again when the service answers %s',
  async (_, isEarly) => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    await begin();
    await recordUntil(1);
    recorder().pauseRecording();
    await expect.poll(() => recorder().pausing).toBe(false);
    await service.hold(controlCall);
    vi.spyOn(mediaDevices, 'getUserMedia').mockImplementationOnce(async (wanted) => {
      // In the early case, the service answers while the microphone is still opening, and the
      // stream is only handed over once the wish is confirmed. In the other case, the answer stays
      // held until the recording runs again.
      if (isEarly) {
        await service.release();
        await expect.poll(() => managedRecording()!.kept.captureIntent).toBeUndefined();
      }
      return open(wanted);
    });
    // A restart of live transcription would bring a new generation, so the number is noted before
    // continuing and compared at the end.
    const { generation } = managedRecording()!;
    const statuses = new Set<string>();
    const unwatch = useRecorderStore.subscribe((state) => statuses.add(state.transcribeStatus));
    await recorder().resumeRecording();
    expect(recorder().phase).toBe('recording');
    await service.release();
    await expect.poll(() => recorder().transcribeStatus).toBe('live');
    unwatch();
    expect(statuses).not.toContain('degraded');
    // A restart of live transcription would pause the recording again, and show this on other devices.
    expect(managedRecording()!).toMatchObject({ generation, captureReady: true });
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  },
);

test('stays paused if the user continues and pauses again before the service has answered', async () => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  await expect.poll(() => recorder().pausing).toBe(false);
  await service.hold(controlCall);
  await recorder().resumeRecording();
  // The device records again without waiting for the service. `connecting` shows that the answer
  // is still missing, so the next pause really comes before it.
  expect(recorder()).toMatchObject({ phase: 'recording', transcribeStatus: 'connecting' });
  recorder().pauseRecording();
  await service.release();
  // An undefined intent means that no wish is waiting any more. Only then does the state at the
  // service tell which of the two wishes has won.
  await expect.poll(() => managedRecording()!.kept.captureIntent).toBeUndefined();
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  expect(recorder()).toMatchObject({ phase: 'paused', error: undefined });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

/**
 * Both steps are needed: the script fails new requests, while the cut ends connections that are
 * already open and would otherwise go on working. The count of 1000 outlasts all retries until
 * `service.reset()`.
 */
const loseService = async () => {
  await service.script('* *', { status: 500 }, 1000);
  await service.cut();
};

test.each([
  [
    'a pause that a slow service confirms late',
    async () => {
      await service.script('* *', { delayMs: 1000 }, 1000);
      recorder().pauseRecording();
      await new Promise((resolve) => setTimeout(resolve, 1000));
      // Makes sure that the confirmation is still missing after a second. Otherwise this case
      // would only test an ordinary pause.
      expect(recorder().pausing).toBe(true);
    },
  ],
  [
    'a second pause, if the service was unreachable when the first one ended',
    async () => {
      recorder().pauseRecording();
      await expect.poll(() => recorder().pausing).toBe(false);
      await loseService();
      await recorder().resumeRecording();
      expect(recorder().phase).toBe('recording');
      recorder().pauseRecording();
      // The service is back right after the second pause, so it can learn of that pause, which
      // must win over the earlier wish to continue.
      await service.reset();
    },
  ],
  [
    'a pause after which the connection is lost for good',
    async () => {
      recorder().pauseRecording();
      await expect.poll(() => recorder().pausing).toBe(false);
      await loseService();
      await expect.poll(() => recorder().transcribeStatus).toBe('degraded');
    },
  ],
])('the recording stays paused, without an error, after %s', async (_, pause) => {
  await begin();
  await recordUntil(1);
  await pause();
  // Coming back to the window must not make a paused recording go on.
  window.dispatchEvent(new Event('focus'));
  await expect.poll(() => managedRecording()!.kept.captureIntent).toBeUndefined();
  // Wait longer than any retry does.
  await new Promise((resolve) => setTimeout(resolve, 3000));
  expect(recorder()).toMatchObject({ phase: 'paused', error: undefined });
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  // Removes the scripts that are left, because the recording can only be saved if the service
  // answers again.
  await service.reset();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test.each([
  [
    'fails at every request',
    async () => {
      await loseService();
      recorder().pauseRecording();
    },
  ],
  [
    'has paused it and then fails at every request',
    async () => {
      // Here the service itself pauses the recording, so the recorder already knows of a confirmed
      // pause when the connection fails.
      await pauseAtService();
      await expect.poll(recorder).toMatchObject({ phase: 'paused', pausing: false });
      await loseService();
    },
  ],
  [
    'answers no request',
    async () => {
      // A held request neither succeeds nor fails, so no error tells the recorder to go on without
      // the service.
      await service.script('* *', { held: true }, 1000);
      recorder().pauseRecording();
    },
  ],
  [
    'has paused it and then answers no request',
    async () => {
      recorder().pauseRecording();
      await expect.poll(() => recorder().pausing).toBe(false);
      await service.script('* *', { held: true }, 1000);
    },
  ],
])(
  'continues a recording at once, and transcribes it later, if the service %s',
  async (_, pause) => {
    await begin();
    await recordUntil(1);
    await pause();
    // Not awaited, because the time it takes is what the poll below limits.
    void recorder().resumeRecording();
    // All requests have longer timeouts.
    await expect
      .poll(recorder, { timeout: 8000 })
      .toMatchObject({ phase: 'recording', error: undefined });
    // The phase alone doesn't prove that sound is recorded: the number of captured bytes has to
    // grow as well.
    const { capturedBytes } = runningTake()!.copies!;
    await expect.poll(() => runningTake()!.copies!.capturedBytes).toBeGreaterThan(capturedBytes);

    const phases = new Set<string>();
    // Live transcription may come back only in the background. If the recorder paused even briefly
    // for it, the set would hold a second phase.
    const unwatch = useRecorderStore.subscribe(({ phase }) => phases.add(phase));
    await service.reset();
    // Runs the recovery now instead of waiting for its next turn, so that the test doesn't depend
    // on the length of the delays.
    runSlowRecoveryNow(true);
    await expect.poll(() => recorder().transcribeStatus).toBe('live');
    unwatch();
    expect([...phases]).toEqual(['recording']);
    expect(recorder().error).toBeUndefined();
    expect(managedRecording()!.snapshot!.state).toBe(RecordingState.ACTIVE);
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  },
);

test('restores live transcription at the second attempt if the first one has failed after its pause', async () => {
  await begin();
  await recordUntil(1);
  await loseService();
  await expect.poll(() => recorder().transcribeStatus).toBe('degraded');
  await service.reset();
  // The pause and its seal succeed, and the request after them fails.
  await service.script(controlCall, { delayMs: 1 }, 2);
  // Scripts for the same request are used up in order. The two delayed answers are normal ones and
  // only take the first two places, so this failure hits the third request.
  await service.script(controlCall, { status: 500 });
  runSlowRecoveryNow(true);
  await expect.poll(() => managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  // The failed attempt leaves the service paused while the device still records. The status must
  // return to `degraded`, from where the second attempt can begin.
  await expect.poll(() => recorder().transcribeStatus).toBe('degraded');
  runSlowRecoveryNow(true);
  await expect.poll(() => recorder().transcribeStatus).toBe('live');
  expect(recorder().phase).toBe('recording');
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('counts sound that was recorded without live transcription before a pause only once', async () => {
  await begin();
  await recordUntil(1);
  await loseService();
  await expect.poll(() => recorder().transcribeStatus).toBe('degraded');
  // These seconds are recorded while live transcription is down, so they exist only on the device
  // when the pause begins.
  await recordUntil(recorder().elapsed + 4);
  recorder().pauseRecording();
  await service.reset();
  await recorder().resumeRecording();
  runSlowRecoveryNow(true);
  await expect.poll(() => recorder().transcribeStatus).toBe('live');
  const managed = managedRecording()!;
  // Sound can't reach further than the time since the start, and one second is allowed for
  // inaccuracy. Four seconds counted twice would go beyond that.
  expect(capturedUntilMs(managed)).toBeLessThan(Date.now() - managed.kept.startedAt + 1000);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('waits longer for a service that needs every frame, but not forever', async () => {
  await begin();
  await recordUntil(1);
  // The getter is replaced to make this recording count as one whose service needs every frame,
  // without a change to the service.
  vi.spyOn(managedRecording()!, 'liveOnly', 'get').mockReturnValue(false);
  await service.script('* *', { status: 503 }, 1000);
  recorder().pauseRecording();
  void recorder().resumeRecording();
  await new Promise((resolve) => setTimeout(resolve, 1500));
  // After 1.5 seconds, the recorder still waits for the service, and shows neither a recording nor
  // an error. When the service returns, the same attempt to continue succeeds.
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: true, error: undefined });
  await service.reset();
  await expect.poll(recorder).toMatchObject({ phase: 'recording' });
  expect(recorder().transcribeStatus).not.toBe('degraded');

  // This time the service doesn't come back. The awaited call must still end, with a recording
  // that runs without live transcription.
  await service.script('* *', { status: 503 }, 1000);
  recorder().pauseRecording();
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', transcribeStatus: 'degraded' });
  await service.reset();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('keeps live transcription if the service lets the recording continue only at the second request', async () => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  await expect.poll(() => recorder().pausing).toBe(false);
  vi.spyOn(managedRecording()!, 'liveOnly', 'get').mockReturnValue(false);
  // Scripted after the pause is confirmed, so that the single failure hits the first request to
  // continue.
  await service.script(controlCall, { status: 503 });
  const statuses = new Set<string>();
  const unwatch = useRecorderStore.subscribe((state) => statuses.add(state.transcribeStatus));
  await recorder().resumeRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'recording', transcribeStatus: 'live' });
  unwatch();
  expect(statuses).not.toContain('degraded');
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

/** Keeps the next microphone from opening until `allow` is called. */
function holdMicrophone() {
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  let allow = () => {};
  // The executor runs at once, so `allow` is already the real resolver when the function returns
  // it. The initial empty function only satisfies the compiler.
  const allowed = new Promise<void>((resolve) => (allow = resolve));
  // Only the next call is held. A later call opens the microphone at once, even while the first is
  // still waiting.
  const opening = vi
    .spyOn(mediaDevices, 'getUserMedia')
    .mockImplementationOnce((wanted) => allowed.then(() => open(wanted)));
  return { opening, allow };
}

test('a pause while the microphone opens keeps it closed until the user continues again', async () => {
  await begin();
  await recordUntil(1);
  // The reason `sleep` makes the next pause visible: when the user pauses during the attempt to
  // continue, the reason must go back to undefined.
  recorder().pauseRecording('sleep');
  await expect.poll(() => recorder().pausing).toBe(false);
  const { opening, allow } = holdMicrophone();
  const first = recorder().resumeRecording();
  await expect.poll(() => opening.mock.calls).toHaveLength(1);
  recorder().pauseRecording();
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false, pauseReason: undefined });

  // The second attempt starts while the first microphone is still held. The first stream therefore
  // arrives when nobody wants it any more.
  const second = recorder().resumeRecording();
  allow();
  await Promise.all([first, second]);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  const streams = await Promise.all(opening.mock.results.map(({ value }) => value as MediaStream));
  // The results are in the order of the calls: the stream of the abandoned attempt must be closed,
  // and only that of the second may stay open.
  expect(streams.map(({ active }) => active)).toEqual([false, true]);
  await recordUntil(recorder().elapsed + 2);
  expect(recorder().phase).toBe('recording');
  await expect.poll(() => managedRecording()!.snapshot!.state).toBe(RecordingState.ACTIVE);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('a second pause reaches the service even if the first one is not stored yet', async () => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  // Resolves at the first state with `resuming` and unsubscribes in the same step. The
  // subscription is set up before `resumeRecording`, so the change can't be missed, and the second
  // pause falls into the middle of the attempt.
  const asked = new Promise<void>((resolve) => {
    const unfollow = useRecorderStore.subscribe(({ resuming }) => {
      if (resuming) resolve(unfollow());
    });
  });
  const going = recorder().resumeRecording();
  await asked;
  recorder().pauseRecording();
  await going;
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false });
  await expect.poll(() => managedRecording()!.kept.captureIntent).toBeUndefined();
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('stays paused if the device sleeps for a long time while the recording is about to continue', async () => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  // The real clock is bound before the spy replaces it. Otherwise the mocked `now` would call
  // itself without end.
  const now = Date.now.bind(Date);
  const clock = vi.spyOn(Date, 'now');
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const opening = vi.spyOn(mediaDevices, 'getUserMedia').mockImplementationOnce((wanted) => {
    // The clock jumps by 11 minutes, or 660,000 ms, just as the microphone opens, as if the device
    // had slept at that point.
    clock.mockImplementation(() => now() + 11 * 60_000);
    return open(wanted);
  });
  await recorder().resumeRecording();
  clock.mockRestore();
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false });
  // The microphone did open, but too late to be wanted, so its tracks must be stopped again.
  const stream: MediaStream = await opening.mock.results[0]!.value;
  expect(stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended']);
  await expect.poll(() => managedRecording()!.kept.captureIntent).toBeUndefined();
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('pauses a recording whose device has slept for a long time, and waits for the user', async () => {
  await begin();
  await recordUntil(1);
  const now = Date.now.bind(Date);
  // Only the clock jumps, by 20 minutes, while the recording runs. The recorder has to notice the
  // gap by itself, as no event announces it.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 20 * 60_000);
  await expect.poll(recorder).toMatchObject({ phase: 'paused', pauseReason: 'sleep' });
  await recorder().resumeRecording();
  await recordUntil(recorder().elapsed + 2);
  expect(recorder().phase).toBe('recording');

  // A pause may last as long as the user wants.
  recorder().pauseRecording();
  // The offset grows from 20 to 80 minutes, so another hour seems to pass. It has to change after
  // the pause, because the same jump during the recording would count as sleep.
  clock.mockImplementation(() => now() + 80 * 60_000);
  await recorder().resumeRecording();
  await recordUntil(recorder().elapsed + 2);
  expect(recorder().phase).toBe('recording');
  clock.mockRestore();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

/** Pauses the recording in the way in which the service does it by itself, by default after two minutes of silence. */
async function pauseAtService(pauseReason = RecordingPauseReason.SILENCE): Promise<void> {
  // Needs a running recording with a snapshot. The revision and the generation tell the service
  // which state the request refers to, so they are read right before it is sent.
  const { id, generation, snapshot, kept } = managedRecording()!;
  const control = create(RecordingControlSchema, {
    recording: { recordingId: id },
    operationId: randomUuid(),
    expectedStateRevision: snapshot!.stateRevision,
    generation,
    action: RecordingControlAction.PAUSE,
    phase: RecordingControlPhase.REQUEST,
    pauseReason,
  });
  // Goes to the service directly and not through the recorder, which therefore learns of the pause
  // only from the service.
  await managedRecordingApi.controlRealtimeRecording({ control, captureToken: kept.token });
}

test('a recording continues after a pause by its user, and after one that the service makes in a silence', async () => {
  await begin();
  await recordUntil(1);
  recorder().pauseRecording();
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  const stateThere = () => managedRecording()!.snapshot!.state;
  // The recording must be live and active at the service again before `pauseAtService` reads the
  // snapshot, or its request would refer to an outdated state.
  await expect.poll(() => recorder().transcribeStatus).toBe('live');
  await expect.poll(stateThere).toBe(RecordingState.ACTIVE);

  await pauseAtService();
  await expect.poll(recorder).toMatchObject({ phase: 'paused', pausing: false });
  // The reason tells this pause apart from one by the user, which has none.
  expect(recorder().pauseReason).toBe(RecordingPauseReason.SILENCE);
  await recorder().resumeRecording();
  expect(recorder().phase).toBe('recording');
  await expect.poll(stateThere).toBe(RecordingState.ACTIVE);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

/** Lets the service require every frame of the live sound, and not only the current ones. */
async function needEveryFrame(): Promise<void> {
  // Has to be scripted before `begin`, because the start of a recording asks for these
  // capabilities. The count of 9 leaves room for repeated questions.
  const body = {
    protocolVersion: 1,
    durableRecoverySupported: true,
    captureRolloverSupported: true,
  };
  await service.script('GET /realtime/recordings:capabilities', { body }, 9);
}

test.each([
  ['only the current sound', async () => {}],
  ['every frame', needEveryFrame],
])(
  'continues a recording although a service that needs %s pauses it again before the microphone is open',
  async (_, prepare) => {
    await prepare();
    await begin();
    await recordUntil(1);
    recorder().pauseRecording();
    await expect.poll(() => recorder().pausing).toBe(false);
    const { opening, allow } = holdMicrophone();
    const going = recorder().resumeRecording();
    await expect.poll(() => opening.mock.calls).toHaveLength(1);
    const stateThere = () => managedRecording()!.snapshot!.state;
    // The service has already agreed to continue, although the microphone is still closed. Only
    // now can it pause the recording once more.
    await expect.poll(stateThere).toBe(RecordingState.ACTIVE);
    await pauseAtService();
    // The test lets the microphone open while the new pause is still under way at the service. The
    // wish of the user to continue must win over it, on the device and then at the service.
    await expect.poll(stateThere).toBe(RecordingState.PAUSING);
    allow();
    await going;
    expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
    await recordUntil(recorder().elapsed + 2);
    await expect.poll(stateThere).toBe(RecordingState.ACTIVE);
    expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
    await expect.poll(() => recorder().transcribeStatus).toBe('live');
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  },
);

test('keeps recording when the service misses the connection, and restores live transcription', async () => {
  await begin();
  await recordUntil(1);
  // Unlike a pause for silence, this reason doesn't stop the recorder: the phase stays
  // `recording`, and only live transcription counts as `degraded`.
  await pauseAtService(RecordingPauseReason.TRANSPORT_UNAVAILABLE);
  await expect.poll(() => recorder().transcribeStatus).toBe('degraded');
  recorder().retryRealtimeTranscription();
  await expect.poll(() => recorder().transcribeStatus).toBe('live');
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.ACTIVE);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

const storeName = 'vorlane-recording-continuity';

async function openStore(version: number): Promise<IDBDatabase> {
  // IndexedDB refuses to open a database with a lower version than the stored one, so the old
  // database goes first. The deletion succeeds only once all connections to it are closed.
  await new Promise((resolve) => (indexedDB.deleteDatabase(storeName).onsuccess = resolve));
  const opening = indexedDB.open(storeName, version);
  // The handler is set in the same turn as `open`, before the event can fire. A freshly deleted
  // database always needs this upgrade, which creates the `audio` store.
  opening.onupgradeneeded = () => opening.result.createObjectStore('audio', { keyPath: 'key' });
  await new Promise((resolve) => (opening.onsuccess = resolve));
  return opening.result;
}

/** Opens an older version of the database, like a page that hangs and doesn't close it for the update. */
async function holdOlderStore(): Promise<() => void> {
  // The connection stays open until the returned function closes it. Until then, an upgrade to a
  // higher version has to wait.
  const database = await openStore(2);
  return () => database.close();
}

/** Leaves a newer version of the database, as after an update of the client that was rolled back. */
async function leaveNewerStore(): Promise<() => void> {
  // Closed at once, because the high version number is what does the work: opening the database
  // with a lower one fails. The returned function deletes it, so that later tests can create their
  // own.
  (await openStore(99)).close();
  return () => void indexedDB.deleteDatabase(storeName);
}

/** Keeps a transaction open, so that all others have to wait. */
async function keepStoreBusy(): Promise<() => void> {
  let isBusy = true;
  void withContinuityDatabase(async (database) => {
    const { store } = database.transaction('audio', 'readwrite');
    // A transaction commits by itself as soon as it has no request left, so the loop makes one
    // after the other. While it runs, other transactions on `audio` have to wait, and once
    // `isBusy` is false, it ends.
    while (isBusy) await store.getKey('');
  });
  return () => (isBusy = false);
}

// The last column is the least number of finished segments. With 1, live transcription must work
// without the database; with 0, the check always passes, so only recording and saving are tested.
test.each([
  ['is held by another page', holdOlderStore, 1],
  ['cannot be read', leaveNewerStore, 1],
  ['does not answer', keepStoreBusy, 0],
])('records and saves although the database of the live sound %s', async (_, hold, lines) => {
  // The database is blocked before the recording begins, so that the recorder meets the obstacle
  // when it first needs it.
  const release = await hold();
  try {
    await begin();
    await recordUntil(2);
    await expect.poll(() => recorder().segments.length).toBeGreaterThanOrEqual(lines);
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
    expect(recorder()).toMatchObject({ error: undefined, finishError: undefined });
    expect((await audioOf(recorder().lastSavedMomentId!)).audio).toHaveLength(1);
  } finally {
    // Also runs after a failed check, because a database that stays blocked would disturb the
    // tests that follow.
    release();
  }
});

test('saves a recording although its last live sound cannot be stored', async () => {
  // With a service that needs every frame, the stored live sound matters, so this is the harder
  // case for an end without the database.
  await needEveryFrame();
  await begin();
  await recordUntil(1);
  // Blocked only after a second of recording: the earlier sound could be stored, and just the last
  // part meets the busy database.
  const release = await keepStoreBusy();
  try {
    recorder().stopRecording();
    await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
    expect(recorder()).toMatchObject({ error: undefined, finishError: undefined });
  } finally {
    release();
  }
});
