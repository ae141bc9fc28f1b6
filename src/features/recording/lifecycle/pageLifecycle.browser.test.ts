/*
 * Drives the page guards with a fake recorder whose actions are mocks, while the phase and flags
 * go through the real recorder store. Events dispatched on the window and the document play the
 * part of a page being left, closed or shown again. The last test leaves the guards aside and
 * measures a real recording from the microphone.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { installMiniProgram } from '#hosts/doubles/miniProgram.ts';
import type { Phase } from '#features/recorderState/state.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTake } from '#features/recorderState/testTake.ts';
import { probeMediaDuration } from './mediaDuration.ts';
import { createPageLifecycleGuards } from './pageGuards.ts';

const recorder = {
  getState: () => useRecorderStore.getState(),
  identity: () => '1',
  pauseSystem: vi.fn(),
  resume: vi.fn(),
  permissionDenied: vi.fn(),
  captureUnavailable: vi.fn(),
  nativeCapture: () => false,
  abortStart: vi.fn(),
  stopForPageHide: vi.fn(),
  finishMiniProgramRecording: vi.fn(),
  storeLastSound: vi.fn(),
};
let remove: () => void;

beforeEach(() => {
  // The tests share these mocks, so call counts from an earlier test would otherwise add to the
  // expected ones.
  vi.clearAllMocks();
  remove = createPageLifecycleGuards(recorder);
});
afterEach(() => {
  remove();
  // Mini programs set this global on the window; left in place, it would carry over into the next
  // test.
  Reflect.deleteProperty(window, '__wxjs_environment');
});

const leavePage = () => window.dispatchEvent(new PageTransitionEvent('pagehide'));
/**
 * `dispatchEvent` returns false once a listener has called `preventDefault` on a cancelable event,
 * so the negation reads as "the browser asks".
 */
const isAskedBeforeLeaving = () =>
  !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

test.each<[Phase, aborted: number, stopped: number]>([
  ['starting', 1, 0],
  ['recording', 0, 1],
  ['stopping', 0, 0],
])(
  'saves what it can if the page is closed while the recording is %s',
  (phase, aborted, stopped) => {
    writeRecorder({ phase });
    leavePage();
    expect(recorder.abortStart).toHaveBeenCalledTimes(aborted);
    expect(recorder.stopForPageHide).toHaveBeenCalledTimes(stopped);

    // In a mini program the same event takes another path: for `recording`, the finish mock
    // reaches 1 while `stopForPageHide` stays at the 1 from the first departure.
    installMiniProgram();
    leavePage();
    expect(recorder.finishMiniProgramRecording).toHaveBeenCalledTimes(stopped);
    expect(recorder.stopForPageHide).toHaveBeenCalledTimes(stopped);
  },
);

test('the browser asks before it closes a page with unsaved sound', () => {
  writeRecorder({ phase: 'idle', localCommitPending: true });
  expect(isAskedBeforeLeaving()).toBe(true);
  writeRecorder({ localCommitPending: false });
  expect(isAskedBeforeLeaving()).toBe(false);
});

test('shows the whole recorded time as soon as the user returns to the page', () => {
  // Only `performance` is faked and the test runs without a pause, so no timer can update the
  // store: the visibility event alone must turn 5000 ms into 5 seconds.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { clock } = testTake();
  onTestFinished(() => {
    clock.end();
    vi.useRealTimers();
  });
  clock.start();
  vi.advanceTimersByTime(5000);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(useRecorderStore.getState().elapsed).toBe(5);
});

test('finds the duration of a recorded file, although the browser wrote none into it', async () => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const mediaRecorder = new MediaRecorder(stream, { mimeType: 'audio/webm;codecs=opus' });
  // Without a time slice, the recorder delivers its data as one blob after `stop`.
  const recorded = new Promise<Blob>((resolve) => {
    mediaRecorder.ondataavailable = ({ data }) => resolve(data);
  });
  mediaRecorder.start();
  await new Promise((resolve) => setTimeout(resolve, 1200));
  mediaRecorder.stop();
  const file = await recorded;
  // Decoding counts the actual samples, which gives a reference duration that does not depend on
  // the file's header.
  const decoder = new OfflineAudioContext(1, 1, 48_000);
  const { duration } = await decoder.decodeAudioData(await file.arrayBuffer());
  // A busy device may need several attempts.
  await expect.poll(() => probeMediaDuration(file)).toBeGreaterThan(duration - 0.1);
  expect(await probeMediaDuration(new Blob(['text'], { type: 'audio/webm' }))).toBeUndefined();
  stream.getTracks().forEach((track) => track.stop());
});
