/*
 * Runs the capture, its `MediaRecorder` wrapper, the session metadata and the recovery against a
 * simulated phone. Tests feed sound into the phone's recorder, sometimes without an event or with
 * an answer that comes late or never, and then check what reached the page and which requests
 * reached the phone. Each test gets a new shell and a visible page, but the imported modules and
 * local storage are shared by all tests.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installMobileShell, type MobileDouble } from '#hosts/doubles/mobile.ts';

// Comes before the imports, so that a module that looks for the phone while it loads finds one.
installMobileShell();
const { createNativeRecorderCapture } = await import('./nativeRecorderCapture.ts');
const { NativeMediaRecorder } = await import('./mediaRecorder.ts');
const { isNativeRecorderAvailable } = await import('./recorderPlugin.ts');
const { readNativeSessionMetadata, restoreNativeSessionMetadata, saveNativeSessionMetadata } =
  await import('./sessionMetadata.ts');
const { sessionsOfPage } = await import('./sessionsOfPage.ts');

const identity = {
  ownerId: 7,
  title: 'Talk',
  occurredAt: '2026-03-05T09:00:00Z',
  timeZone: 'Europe/Paris',
  idempotencyKey: 'key',
};
/**
 * One chunk: 3200 samples are 200 ms at 16,000 Hz, or 6400 bytes. The value marks the chunk, so
 * that tests can recognise it later.
 */
const sound = (value: number) => new Int16Array(3200).fill(value);
/**
 * Reduces a file to its different sample values in order of first appearance, which shows the
 * order of the chunks.
 */
const valuesOf = async (file: Blob) => [...new Set(new Int16Array(await file.arrayBuffer()))];

let phone: MobileDouble;
let visibility: DocumentVisibilityState;

beforeEach(() => {
  phone = installMobileShell();
  visibility = 'visible';
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => visibility === 'hidden');
});

/**
 * Changes the state before the event, because listeners read `document.hidden` when they are
 * called.
 */
function show(state: DocumentVisibilityState): void {
  visibility = state;
  document.dispatchEvent(new Event('visibilitychange'));
}

async function startCapture() {
  const capture = createNativeRecorderCapture(16_000, 'talk');
  const delivered: number[] = [];
  // `pcm` is a slice with a buffer of its own, so the first sample in the buffer is the first one
  // of this chunk.
  capture.onFrame = ({ pcm }) => delivered.push(new Int16Array(pcm.buffer)[0]!);
  await capture.start();
  return { capture, delivered };
}

test("uses the phone's recorder only for its own sample rates", () => {
  // The rate needn't be exact: 16,000.2 is accepted as 16,000.
  expect([isNativeRecorderAvailable(16_000.2), isNativeRecorderAvailable(44_100)]).toEqual([
    true,
    false,
  ]);
  expect(() => createNativeRecorderCapture(44_100)).toThrow('does not support 44100 Hz');
});

test('delivers each chunk once and in order, even if the event of one is lost', async () => {
  const { capture, delivered } = await startCapture();
  phone.recorder.capture(sound(1));
  // The page hears nothing of chunk 2. When chunk 3 arrives, `lastSeq` is still 1, so both are
  // read from the phone.
  phone.recorder.capture(sound(2), { firesEvent: false });
  phone.recorder.capture(sound(3));
  await capture.drain();
  expect(delivered).toEqual([1, 2, 3]);
  // 3 chunks of 3200 samples are 9600 samples, and 9600 * 1000 / 16,000 = 600.
  expect(capture.deliveredMs).toBe(600);

  const { file, durationMs } = await capture.stop();
  expect(await valuesOf(file)).toEqual([1, 2, 3]);
  expect(durationMs).toBe(600);
  expect(phone.inputsOf('NativeRecorder.ack')).toEqual([{ sessionId: 'session-1', uptoSeq: 3 }]);
});

test('delivers a chunk again that could not be processed', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { capture, delivered } = await startCapture();
  const take = capture.onFrame!;
  // Fails for the first chunk only. The error comes before `lastSeq` is raised, so chunk 1 still
  // counts as missing, and the arrival of chunk 2 makes the page read both again.
  capture.onFrame = () => {
    capture.onFrame = take;
    throw new Error('full');
  };
  phone.recorder.capture(sound(1));
  await expect.poll(() => log).toHaveBeenCalled();
  phone.recorder.capture(sound(2));
  await capture.drain();
  expect(delivered).toEqual([1, 2]);
});

test('stops waiting for a phone that does not answer, and ends a recording that it starts too late', async () => {
  let begin: (started: object) => void;
  phone.answer('NativeRecorder.start', new Promise((resolve) => (begin = resolve)));
  // Fakes only the timeouts, so that the test needn't wait for real. Real timers must be back
  // before `expect.poll`, which needs them to repeat its check.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The expectation is attached before the time moves on. Otherwise, the promise would reject with
  // nobody listening.
  const refused = expect(startCapture()).rejects.toThrow('did not answer');
  await vi.advanceTimersByTimeAsync(20_000);
  await refused;
  vi.useRealTimers();
  // The phone starts to record after the page has given up. Nobody would ever end this session, so
  // it must be stopped and discarded as soon as its id is known.
  begin!({ sessionId: 'late' });
  const discarded = () => phone.inputsOf('NativeRecorder.discard');
  await expect.poll(discarded).toEqual([{ sessionId: 'late' }]);
  expect(phone.inputsOf('NativeRecorder.stop')).toHaveLength(1);
});

test('pauses a phone again that resumes too late, unless the user has resumed in the meantime', async () => {
  const { capture } = await startCapture();
  const pauses = () => phone.inputsOf('NativeRecorder.pause').length;
  /** Resumes the recording, but lets the request time out. Returns a function that sends the late response. */
  async function resumeInVain(): Promise<() => void> {
    let answer: (value?: unknown) => void;
    phone.answer('NativeRecorder.resume', new Promise((resolve) => (answer = resolve)));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const refused = expect(capture.resume()).rejects.toThrow('did not answer');
    await vi.advanceTimersByTimeAsync(20_000);
    await refused;
    vi.useRealTimers();
    return () => answer();
  }
  await capture.pause();
  const first = await resumeInVain();
  first();
  // The first pause is the user's. The second answers the late resume, because the user still
  // believes that the recording is paused.
  await expect.poll(pauses).toBe(2);

  const second = await resumeInVain();
  phone.answer('NativeRecorder.resume', undefined);
  // This time the user resumes successfully before the late answer arrives. Another pause would
  // silence a recording that the user wants, so the count stays at 2.
  await capture.resume();
  second();
  await capture.drain();
  expect(pauses()).toBe(2);
});

test('delivers the sound to a hidden iPhone page when the page is visible again, or when the recording pauses', async () => {
  phone = installMobileShell({ platform: 'ios' });
  const { capture, delivered } = await startCapture();
  show('hidden');
  phone.recorder.capture(sound(1));
  await capture.drain();
  // `take` drops the chunk while the page is hidden, and `drain` doesn't wait for it. The phone
  // still has the sound.
  expect(delivered).toEqual([]);
  show('visible');
  await expect.poll(() => delivered).toEqual([1]);

  show('hidden');
  phone.recorder.capture(sound(2));
  await capture.pause();
  // A pause delivers what was recorded so far even though the page is still hidden.
  expect(delivered).toEqual([1, 2]);
});

test('reads the next thirty chunks from an iPhone only after the last ones were stored', async () => {
  phone = installMobileShell({ platform: 'ios' });
  const { capture } = await startCapture();
  show('hidden');
  // One chunk more than a single read returns, all recorded while the page is hidden, so that they
  // must be read from the phone in two steps.
  for (let times = 0; times < 31; times += 1) phone.recorder.capture(sound(1));
  const waiting: (() => void)[] = [];
  // Keeps each frame unstored until the test calls its function. On an iPhone, the delivery waits
  // for all frames of a read before it asks for more.
  capture.onFrame = () => new Promise<void>((resolve) => waiting.push(resolve));
  show('visible');
  await expect.poll(() => waiting).toHaveLength(30);
  const drained = capture.drain();
  // `splice(0)` also empties the list, so the next check counts only the chunk of the second read.
  waiting.splice(0).forEach((store) => store());
  await expect.poll(() => waiting).toHaveLength(1);
  waiting[0]!();
  await drained;
  expect(capture.deliveredMs).toBe(31 * 200);
});

test('stops waiting for missing chunks after some time, because the file contains them', async () => {
  const { capture } = await startCapture();
  phone.recorder.capture(sound(1), { firesEvent: false });
  // Never answers, so the missing chunk can't be delivered to the page.
  phone.answer('NativeRecorder.readChunks', new Promise(() => {}));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const paused = capture.pause();
  await vi.advanceTimersByTimeAsync(10_000);
  // `false` tells the caller that the pause ended without all of the sound delivered.
  expect(await paused).toBe(false);
  const stopped = capture.stop();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  expect(await valuesOf((await stopped).file)).toEqual([1]);
});

test('works like the recorder of a browser', async () => {
  const { capture } = await startCapture();
  // The wrapper's `start` only resumes, so it needs a capture that is already started and paused.
  await capture.pause();
  const recorder = new NativeMediaRecorder(capture, new MediaStream());
  const events: string[] = [];
  const data = new Promise<Blob>((resolve) => (recorder.ondataavailable = (e) => resolve(e.data)));
  const stopped = new Promise<void>((resolve) => (recorder.onstop = () => resolve()));
  recorder.onerror = () => events.push('error');
  // Has no effect, because the recorder is still inactive. Otherwise, a pause would be queued
  // before the start.
  recorder.pause();
  recorder.start();
  await expect.poll(() => phone.inputsOf('NativeRecorder.resume')).toHaveLength(1);
  phone.recorder.capture(sound(5));
  recorder.stop();
  // The state changes at once, while the file is still on its way.
  expect(recorder.state).toBe('inactive');
  expect(await valuesOf(await data)).toEqual([5]);
  await stopped;
  expect(events).toEqual([]);
});

test('deletes a recording at the second attempt if the first one fails', async () => {
  const { capture } = await startCapture();
  saveNativeSessionMetadata(capture.sessionId!, identity);
  phone.answer('NativeRecorder.discard', new Error('Busy'));
  await expect(capture.discard()).rejects.toThrow('Busy');
  // The metadata must outlive the failed attempt, or the recording would remain on the phone
  // without an owner.
  expect(readNativeSessionMetadata(capture.sessionId!)).toMatchObject(identity);
  phone.answer('NativeRecorder.discard', undefined);
  await capture.discard();
  await capture.discard();
  // Three calls, but two requests: after a success, another `discard` asks nothing of the phone.
  expect(phone.inputsOf('NativeRecorder.discard')).toHaveLength(2);
  expect(readNativeSessionMetadata(capture.sessionId!)).toBeUndefined();
});

test('still knows that the user has stopped a recording if local storage loses that', async () => {
  const { capture } = await startCapture();
  const sessionId = capture.sessionId!;
  const key = `vorlane.nativeRecording.${sessionId}`;
  saveNativeSessionMetadata(sessionId, identity);
  const beforeStop = localStorage.getItem(key)!;
  phone.recorder.capture(sound(1));
  await capture.stop();
  // Puts back the entry from before the stop, as if the last write had been lost. `isWanted` can
  // then only come from a copy outside local storage.
  localStorage.setItem(key, beforeStop);
  await restoreNativeSessionMetadata();
  expect(readNativeSessionMetadata(sessionId)).toEqual({ ...identity, isWanted: true });

  // An empty text means that the metadata is being deleted.
  localStorage.setItem(key, '');
  await restoreNativeSessionMetadata();
  expect(readNativeSessionMetadata(sessionId)).toBeUndefined();
});

test('recovers the recordings of a killed application, and deletes none that contains sound', async () => {
  const record = async (value: number, metadata?: typeof identity) => {
    const { capture } = await startCapture();
    if (metadata) saveNativeSessionMetadata(capture.sessionId!, metadata);
    // 40 chunks of 200 ms are 8000 ms. With the value 0 nothing is captured, which leaves a
    // session without sound.
    if (value) for (let times = 0; times < 40; times += 1) phone.recorder.capture(sound(value));
    await phone.recorder.kill();
    return capture.sessionId!;
  };
  const killed = await record(1, identity);
  const ofAnother = await record(2, { ...identity, ownerId: 8 });
  // Without this entry, the owner is known only from the copy that is restored. The recording must
  // still not be offered to user 7.
  localStorage.removeItem(`vorlane.nativeRecording.${ofAnother}`);
  // Has sound but no metadata, so it is offered to the user without an identity.
  const ofNobody = await record(3);
  await record(0);
  await record(0, identity);
  const { capture: running } = await startCapture();
  const refused = running.sessionId!;
  saveNativeSessionMetadata(refused, identity);
  phone.recorder.capture(sound(4));
  await running.stop();
  // The next page doesn't know the recordings.
  sessionsOfPage.clear();

  const { recoverNativeRecorderSessions } = await import('./recovery.ts');
  const { deleteNativeRecorderSessions } = await import('./deleteSessions.ts');
  const kept: object[] = [];
  const reports: unknown[] = [];
  const recover = () =>
    recoverNativeRecorderSessions(
      7,
      async ({ sessionId, kind, durationMs, file, identity }) => {
        kept.push({ sessionId, kind, durationMs, size: file.size, title: identity?.title });
        // Accepts only the first recording. The others must stay on the phone, because a recording
        // may be deleted only after it was kept.
        return sessionId === killed;
      },
      ({ native_recovery }) => reports.push(native_recovery),
    );
  const { listSessions } = phone.plugins.NativeRecorder!;
  const list = listSessions as () => Promise<{ sessions: { sessionId: string }[] }>;
  // The first call looks for the recording of a lost page, the second for the recordings on the phone.
  phone.plugins.NativeRecorder!.listSessions = () => Promise.reject(new Error('Busy'));
  await expect(recover()).rejects.toThrow('Busy');
  phone.plugins.NativeRecorder!.listSessions = listSessions;
  // The failed attempt must not block this one, and the repeated call must not offer the refused
  // recordings again.
  await recover();
  await recover();

  // `toEqual` ignores undefined properties, so the recording without an owner needs no `title`
  // here.
  expect(kept).toEqual([
    { sessionId: killed, kind: 'killed', durationMs: 8000, size: 44 + 40 * 6400, title: 'Talk' },
    { sessionId: ofNobody, kind: 'killed', durationMs: 8000, size: 44 + 40 * 6400 },
    { sessionId: refused, kind: 'stopped', durationMs: 200, size: 6400, title: 'Talk' },
  ]);
  // Both sessions without sound are deleted, but only one of them is reported.
  expect(reports).toEqual(['killed', 'killed', 'empty', 'stopped']);
  const left = async () => (await list()).sessions.map(({ sessionId }) => sessionId);
  expect(await left()).toEqual([ofAnother, ofNobody, refused]);
  // The other user deletes their account.
  await deleteNativeRecorderSessions(8);
  // The owner is looked up after the metadata is restored, so the recording of user 8 is found
  // although its local entry was removed. The one without an owner matches no user and stays.
  expect(await left()).toEqual([ofNobody, refused]);
});
