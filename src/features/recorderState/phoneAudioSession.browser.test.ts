/*
 * Drives the phone audio session with a simulated mobile shell and a minimal recorder. Shell
 * events go in through emitPhase, the session answers through the recorder callbacks, and these
 * change a plain state object that the tests read. The two functions for frames and interruptions
 * act on the session installed last, so a test has to call observe first. Pausing happens
 * synchronously, but resuming waits for the shell's status, which is why the tests poll for it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { Phase } from './state.ts';

/**
 * The module is imported dynamically so that the shell exists before it is evaluated; a static
 * import would run first.
 */
const host = installMobileShell({ platform: 'ios', microphone: 'granted' });
const { installPhoneAudioSession, pauseIfPhoneTookMicrophone, observeCaptureFrame } =
  await import('./phoneAudioSession.ts');

/**
 * A frame counts as silent only if every byte is zero, so a fill of ones is enough for sound.
 */
const silence = new Uint8Array(6400);
const sound = new Uint8Array(6400).fill(1);

/** Returns a running recording that the mobile shell can interrupt. */
function observe({ isNative = false, onResume = () => {} } = {}) {
  const state = {
    phase: 'recording' as Phase,
    pauseReason: undefined as RecordingPauseReason | undefined,
    resuming: false,
  };
  const captureUnavailable = vi.fn();
  const onResumed = vi.fn(() =>
    Object.assign(state, { phase: 'recording', pauseReason: undefined }),
  );
  const observer = installPhoneAudioSession({
    getState: () => state,
    // The id stays the same, so the session treats each pause as belonging to the same recording.
    identity: () => 'first',
    pauseSystem: () =>
      Object.assign(state, {
        phase: 'paused',
        pauseReason: RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION,
        resuming: false,
      }),
    // onResume runs in the middle of resuming. If it triggers a pause, pauseSystem resets
    // resuming, and the recording isn't reported as resumed.
    resume() {
      state.resuming = true;
      onResume();
      if (state.resuming) onResumed();
      state.resuming = false;
    },
    permissionDenied: () => {},
    captureUnavailable,
    nativeCapture: () => isNative,
  });
  onTestFinished(() => observer!.dispose());
  const emitPhase = (phase: string) =>
    host.emit('RecordingKeepAlive', 'recordingLifecycle', { phase });
  return { state, emitPhase, onResumed, captureUnavailable };
}

test.each([
  ['page', false],
  ['phone', true],
])(
  'a recording by the %s pauses while an iPhone rings, and continues by itself',
  async (_, isNative) => {
    const { state, emitPhase } = observe({ isNative });
    await Promise.resolve();
    // Nothing has been interrupted yet. For the phone's own recorder the call itself counts as an
    // interruption and pauses at once; for the page it changes nothing.
    expect(pauseIfPhoneTookMicrophone()).toBe(isNative);
    emitPhase('interrupted');
    expect(state.phase).toBe('paused');
    expect(pauseIfPhoneTookMicrophone()).toBe(true);
    emitPhase('resumable');
    await expect.poll(() => state.phase).toBe('recording');

    emitPhase('interrupted');
    // "manual" drops the pending resume, so the return to the foreground finds nothing to
    // continue.
    emitPhase('manual');
    emitPhase('foreground');
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(state.phase).toBe('paused');
  },
);

test('does not record a second call that comes while the recording continues after the first one', async () => {
  const ring = vi.fn(() => emitPhase('interrupted'));
  // The second call arrives while resuming is true and the phase is still "paused". The session
  // must pause again in that state and keep a new pending resume, which the later "resumable"
  // uses.
  const { state, emitPhase, onResumed } = observe({ isNative: true, onResume: ring });
  emitPhase('interrupted');
  emitPhase('resumable');
  await expect.poll(() => ring).toHaveBeenCalledOnce();
  expect(state.phase).toBe('paused');
  expect(onResumed).not.toHaveBeenCalled();
  ring.mockImplementation(() => {});
  emitPhase('resumable');
  await expect.poll(() => state.phase).toBe('recording');
});

test('waits for the user after a call of more than ten minutes', async () => {
  const { state, emitPhase } = observe();
  await Promise.resolve();
  const { now } = Date;
  onTestFinished(() => void (Date.now = now));
  for (const [minutes, phase] of [
    [9, 'recording'],
    [11, 'paused'],
  ] as const) {
    emitPhase('interrupted');
    expect(state.phase).toBe('paused');
    // The clock jumps only after the pause has been stamped, so the interruption seems to have
    // lasted 9 or 11 minutes.
    Date.now = () => now() + minutes * 60_000;
    emitPhase('resumable');
    emitPhase('foreground');
    if (phase === 'recording') await expect.poll(() => state.phase).toBe(phase);
    // Gives an unwanted resume time to show up before the phase is checked.
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(state.phase).toBe(phase);
    // The next round must stamp its pause with the real time again.
    Date.now = now;
  }
});

test('reopens a microphone that is silent after a return to the page, but only once', async () => {
  const { state, emitPhase, captureUnavailable } = observe();
  await Promise.resolve();
  const now = Date.now();
  // Before a return to the page no silence is being watched for, so even five seconds of it are
  // ignored.
  expect(observeCaptureFrame(silence, now)).toBe(false);
  expect(observeCaptureFrame(silence, now + 5000)).toBe(false);

  emitPhase('foreground');
  const isLost = (from: number) =>
    [0, 3999, 4000].map((after) => observeCaptureFrame(silence, from + after));
  // The silence starts with the first frame, so 3999 ms is still too short and 4000 ms is enough.
  expect(isLost(now)).toEqual([false, false, true]);
  expect(state.phase).toBe('paused');
  await expect.poll(() => state.phase).toBe('recording');
  observeCaptureFrame(sound, now + 4500);
  // This loss comes at now + 9000, five seconds after the one at now + 4000. That is within 30
  // seconds, so the session gives up and reports the microphone as unavailable.
  expect(isLost(now + 5000)).toEqual([false, false, true]);
  expect(state.phase).toBe('paused');
  expect(captureUnavailable).toHaveBeenCalledTimes(1);
});

test('the native recorder of an iPhone continues while the page is hidden', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  onTestFinished(() => hidden.mockRestore());
  // An inactive app blocks resuming only for a recording that needs a visible page, which the
  // native recorder doesn't.
  const status = { microphone: 'granted', appActive: false, canResumeRecording: true };
  host.answer('RecordingKeepAlive.getStatus', status);
  const { state, emitPhase } = observe({ isNative: true });
  await Promise.resolve();
  emitPhase('background');
  document.dispatchEvent(new Event('visibilitychange'));
  expect(state.phase).toBe('recording');

  emitPhase('interrupted');
  expect(state.phase).toBe('paused');
  emitPhase('resumable');
  await expect.poll(() => state.phase).toBe('recording');
});

test('the native recorder of an Android phone continues when the page is visible again', async () => {
  installMobileShell({ microphone: 'granted' });
  const { state } = observe({ isNative: true });
  // Outside iOS the session doesn't listen to the shell's lifecycle events, so this call starts
  // the pause and the visibility event ends it.
  expect(pauseIfPhoneTookMicrophone()).toBe(true);
  expect(state.phase).toBe('paused');
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(() => state.phase).toBe('recording');
});
