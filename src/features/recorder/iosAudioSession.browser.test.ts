/*
 * Sends lifecycle phases of the iOS shell and timed sound frames to the observer, and checks when
 * a recording pauses, resumes or loses its microphone. Both tests share one shell double, but each
 * gets its own observer and recorder state from `observe`.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';

/**
 * Stands before the import below, so that the module loads with the shell already in place.
 */
const host = installMobileShell({ platform: 'ios', microphone: 'granted' });
const { installIosAudioSessionObserver, interruptCaptureInput, observeCaptureFrame } =
  await import('./iosAudioSession.ts');

const silence = new Uint8Array(6400);
const sound = new Uint8Array(6400).fill(1);

/** A running recording that the shell can interrupt. */
function observe() {
  // The callbacks change this one object in place, so a test reads their effect straight from it.
  const state = {
    recording: true,
    paused: false,
    pauseReason: undefined as RecordingPauseReason | undefined,
    starting: false,
    stopping: false,
    resuming: false,
  };
  const captureUnavailable = vi.fn();
  const observer = installIosAudioSessionObserver({
    getState: () => state,
    identity: () => 'first',
    pauseSystem: () =>
      Object.assign(state, {
        paused: true,
        pauseReason: RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION,
      }),
    resume: () => Object.assign(state, { paused: false, pauseReason: undefined }),
    permissionDenied: () => {},
    captureUnavailable,
    nativeCapture: () => false,
  });
  onTestFinished(() => observer!.dispose());
  const tell = (phase: string) => host.emit('RecordingKeepAlive', 'recordingLifecycle', { phase });
  return { state, tell, captureUnavailable };
}

test('a recording pauses while iOS has the microphone, and goes on by itself', async () => {
  const { state, tell } = observe();
  await Promise.resolve();
  expect(interruptCaptureInput()).toBe(false);
  tell('interrupted');
  expect(state.paused).toBe(true);
  expect(interruptCaptureInput()).toBe(true);
  tell('resumable');
  await expect.poll(() => state.paused).toBe(false);

  // The phase `manual` drops the pending resume, so the later `foreground` finds nothing to
  // resume.
  tell('interrupted');
  tell('manual');
  tell('foreground');
  // A resume that must not come cannot be polled for, so it gets 50 ms to show itself.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(state.paused).toBe(true);
});

test('a microphone that is dead after a return is taken anew, once', async () => {
  const { state, tell, captureUnavailable } = observe();
  await Promise.resolve();
  const now = Date.now();
  // Before any return to the page silence is not timed at all, so even 5 seconds of it mean
  // nothing.
  expect(observeCaptureFrame(silence, now)).toBe(false);
  expect(observeCaptureFrame(silence, now + 5000)).toBe(false);

  tell('foreground');
  // Silence has to last 4000 ms: the frame at 3999 is still just short of it.
  const hear = (from: number) =>
    [0, 3999, 4000].map((after) => observeCaptureFrame(silence, from + after));
  expect(hear(now)).toEqual([false, false, true]);
  expect(state.paused).toBe(true);
  await expect.poll(() => state.paused).toBe(false);
  observeCaptureFrame(sound, now + 4500);
  // This silence ends at 9000, 5 seconds after the first, and so within the 30 seconds that make
  // it a repeat.
  expect(hear(now + 5000)).toEqual([false, false, true]);
  expect(state.paused).toBe(true);
  expect(captureUnavailable).toHaveBeenCalledTimes(1);
});
