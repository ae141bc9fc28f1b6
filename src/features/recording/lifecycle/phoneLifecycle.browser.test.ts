/*
 * Tests the phone's keep-alive service and its local recording file against a double of the mobile
 * shell that logs plugin calls. The keep-alive tests compare the order of starts and stops under
 * fake timers. The modules keep their state between tests, so each test first withdraws the
 * request for the service and then gets a fresh double.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installMobileShell, type MobileDouble } from '#hosts/doubles/mobile.ts';

/**
 * Must run before the dynamic imports below. Static imports would be evaluated first, so those
 * modules would load without a mobile shell.
 */
let phone: MobileDouble = installMobileShell();
const { setRecordingKeepAlive } = await import('./keepAlive.ts');
const { resetKeepAliveAfterNativeRecorder } = await import('./shellKeepAlive.ts');
const { createNativeLocalRecordingFile } = await import('#features/microphone/native/localFile.ts');

let isHidden = false;
vi.spyOn(document, 'hidden', 'get').mockImplementation(() => isHidden);

/** Returns the calls that have started or stopped the phone's service, in order. */
const asked = () =>
  phone.calls
    .map(({ name }) => name)
    .filter((name) => /^RecordingKeepAlive.(start|stop)$/.test(name))
    .map((name) => name.split('.')[1]);

/**
 * Advancing by 0 ms lets pending promises continue, but does not reach the 500 ms delay before a
 * retry.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(async () => {
  vi.useFakeTimers();
  isHidden = false;
  // Any stop that this causes goes to the previous double, so it does not appear in the log of the
  // next test.
  setRecordingKeepAlive({ active: false, finishing: false });
  await settle();
  phone = installMobileShell();
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});

test('the phone keeps the page running until the recording is saved', async () => {
  setRecordingKeepAlive({ active: true, finishing: false });
  await settle();
  // A recording that is being finished still needs the service, so this change causes no call.
  setRecordingKeepAlive({ active: false, finishing: true });
  await settle();
  expect(asked()).toEqual(['start']);
  // The service now counts as stopped although it is still wanted, which causes the second start.
  resetKeepAliveAfterNativeRecorder();
  await settle();
  expect(asked()).toEqual(['start', 'start']);
  setRecordingKeepAlive({ active: false, finishing: false });
  await settle();
  expect(asked()).toEqual(['start', 'start', 'stop']);
});

test('retries once if the service fails to start, and again when the page is visible', async () => {
  phone.answer('RecordingKeepAlive.start', new Error('refused'));
  setRecordingKeepAlive({ active: true, finishing: false });
  // Long enough for the 500 ms retry delay, so both attempts are over. The repeated request below
  // changes nothing and adds no third start.
  await vi.advanceTimersByTimeAsync(60_000);
  setRecordingKeepAlive({ active: true, finishing: false });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked()).toEqual(['start', 'start']);

  phone.answer('RecordingKeepAlive.start', undefined);
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked()).toEqual(['start', 'start', 'start']);
});

test('stops the service if it is no longer needed when its start is complete', async () => {
  let release: () => void = () => undefined;
  phone.answer('RecordingKeepAlive.start', new Promise<void>((resolve) => (release = resolve)));
  setRecordingKeepAlive({ active: true, finishing: false });
  // The stop has to wait for the pending start: until that resolves, the service does not count as
  // running, and a stop would be skipped.
  setRecordingKeepAlive({ active: false, finishing: false });
  expect(asked()).toEqual(['start']);
  release();
  await settle();
  expect(asked()).toEqual(['start', 'stop']);
});

test('a file on the phone contains its chunks in order, without the one that failed', async () => {
  vi.useRealTimers();
  const file = createNativeLocalRecordingFile('talk.m4a', 'audio/mp4')!;
  const first = file.append(new Blob(['a']));
  // The first chunk must be written before the double is told to fail, or the failure could hit
  // the wrong chunk.
  await first;
  phone.answer('RecordingLocalFile.append', { ok: false });
  await expect(file.append(new Blob(['b']))).rejects.toThrow('local recording append failed');
  expect(await file.finalize()).toBe('/recordings/talk.m4a');
  // A second call gives the same path without finalizing again, as the single plugin call below
  // shows.
  expect(await file.finalize()).toBe('/recordings/talk.m4a');
  expect(phone.inputsOf('RecordingLocalFile.finalizeRecording')).toHaveLength(1);
  expect(await phone.phoneFiles.get('/recordings/talk.m4a')!.text()).toBe('a');

  phone.answer('RecordingLocalFile.begin', new Error('disk full'));
  const missing = createNativeLocalRecordingFile('talk.m4a', 'audio/mp4')!;
  await expect(missing.append(new Blob(['a']))).rejects.toThrow('local recording unavailable');
  expect(await missing.finalize()).toBeUndefined();
});
