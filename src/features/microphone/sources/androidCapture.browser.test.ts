/*
 * Tests the recording capture of the phone's system audio against a double of the mobile shell. A
 * test opens the capture, reads the session id from the recorded start call, and emits base64
 * sound as plugin events for that id. It then checks what comes out: the loudness of the resulting
 * stream, the acknowledgements and stop calls that reached the phone, or the rejection message.
 * Each test gets a fresh double, so recorded calls don't carry over.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { toBase64 } from '#hosts/base64.ts';
import { installMobileShell, type MobileDouble } from '#hosts/doubles/mobile.ts';

// Static imports are evaluated before this call, so the modules under test are imported
// dynamically after it. Anything they ask the host while loading is then answered by the double.
installMobileShell({ microphone: 'granted' });
const { openRecordingCapture } = await import('./openCapture.ts');
const { isSystemAudioCaptureAvailable } = await import('./systemAudioAvailability.ts');
const { loudness } = await import('./testSound.ts');

let phone: MobileDouble;

// Browsers play no sound before the user has clicked.
beforeAll(() => userEvent.click(document.body));

beforeEach(() => {
  phone = installMobileShell({ microphone: 'granted' });
});

const sessionIds = () =>
  phone.inputsOf('SystemAudio.start').map((input) => (input as { sessionId: string }).sessionId);

/** Lets the phone play a buzzing sound for some milliseconds. */
function play(milliseconds: number, sessionId = sessionIds().at(-1)): void {
  // 16 samples per millisecond are 16,000 Hz, so 400 ms make 6400 samples. The sign changes every
  // 20 samples, which gives a square wave of 400 Hz.
  const samples = Int16Array.from({ length: milliseconds * 16 }, (_, index) =>
    index % 40 < 20 ? 20_000 : -20_000,
  );
  const pcm = toBase64(new Uint8Array(samples.buffer));
  phone.emit('SystemAudio', 'data', { sessionId, pcm, sequence: 1 });
}

/** Waits until the stream contains the sound that the phone plays. */
const expectPlayed = (stream: MediaStream) =>
  expect
    .poll(() => {
      // Plays more sound on each attempt, so that the stream can't run dry before the loudness is
      // measured.
      play(600);
      return loudness(stream);
    })
    .toBeGreaterThan(0.3);

async function open(onSystemInterrupted?: (restore: () => Promise<void>) => void) {
  const opening = openRecordingCapture('system', { onSystemInterrupted });
  // The session id exists only once the start call has reached the phone, and `play` needs it. The
  // opening isn't awaited before the sound is played, because a capture without sound is given up.
  await expect.poll(sessionIds).toHaveLength(1);
  play(400);
  return opening;
}

test('records the sound that the phone plays', async () => {
  expect(isSystemAudioCaptureAvailable()).toBe(true);
  const { stream, cleanup } = await open();
  play(400, 'another');
  play(400);
  // Three pieces were played, including the one in `open`. The one for another session must not be
  // acknowledged, which leaves two.
  expect(phone.inputsOf('SystemAudio.acknowledge')).toHaveLength(2);
  await expectPlayed(stream);
  cleanup();
  cleanup();
  expect(phone.inputsOf('SystemAudio.stop')).toEqual([{ sessionId: sessionIds()[0] }]);
});

test('restarts an interrupted capture in the same stream', async () => {
  let restore = async () => {};
  const interrupted = vi.fn((again: () => Promise<void>) => void (restore = again));
  const { stream, cleanup } = await open(interrupted);
  phone.emit('SystemAudio', 'error', { sessionId: sessionIds()[0], reason: 'revoked' });
  await expect.poll(() => interrupted).toHaveBeenCalled();
  const restored = restore();
  await expect.poll(sessionIds).toHaveLength(2);
  // Goes to the second session, because `play` looks up the newest id on each call.
  play(600);
  await restored;
  await expectPlayed(stream);
  cleanup();
  await expect(restore()).rejects.toMatchObject({ name: 'AbortError' });
});

test('late playback loses no sound, and has no delay after a pause', async () => {
  const interrupted = vi.fn();
  const { stream, behindMs, pauseMicrophone, resumeMicrophone, cleanup } = await open(interrupted);
  for (let times = 0; times < 6; times += 1) play(1000);
  expect(behindMs!()).toBeGreaterThan(5000);
  pauseMicrophone();
  await resumeMicrophone!();
  expect(behindMs!()).toBe(0);

  // The error arrives while these five seconds are still waiting to be played. The interruption
  // may be reported only after that sound was heard.
  play(5000);
  phone.emit('SystemAudio', 'error', { sessionId: sessionIds()[0], reason: 'revoked' });
  expect(interrupted).not.toHaveBeenCalled();
  await expect.poll(() => loudness(stream)).toBeGreaterThan(0.3);
  await expect.poll(() => interrupted).toHaveBeenCalledTimes(1);
  cleanup();
});

test.each([
  ['the user does not allow it', 'cancelled', 'recording gate not granted'],
  [
    'the phone cannot',
    'unsupported',
    'System audio can’t be recorded on this device. Choose the microphone as the sound source.',
  ],
  ['it is refused', 'busy', 'Vorlane isn’t allowed to record system audio.'],
])('opens no capture if %s', async (_, reason, message) => {
  phone.answer('SystemAudio.start', { started: false, reason });
  await expect(openRecordingCapture('system')).rejects.toThrow(message);
});

test('gives up a capture that has no sound after five seconds', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const opening = expect(openRecordingCapture('system')).rejects.toThrow(
    'System audio couldn’t be recorded',
  );
  // Moves the fake clock in small steps until the phone has been asked to start, so that the five
  // seconds below cover the wait for sound.
  while (sessionIds().length === 0) await vi.advanceTimersByTimeAsync(1);
  await vi.advanceTimersByTimeAsync(5000);
  await opening;
  vi.useRealTimers();
});
