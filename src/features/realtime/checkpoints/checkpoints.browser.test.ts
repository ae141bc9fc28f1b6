/*
 * Runs saving, loading and deleting of conference checkpoints against the browser's own database
 * and local storage. A test saves a checkpoint and then loads it as a reloaded page would, with
 * the time passed in where age matters. The tests share the module state and the single copy in
 * local storage, so they stay apart only through their session ids.
 */
import { expect, test, vi } from 'vitest';
import { emptyLiveSummary } from '#models/liveSummary/model.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import {
  conferenceCheckpointKey,
  readCheckpoint,
  removeCheckpoint,
  writeCheckpoint,
} from './checkpointDatabase.ts';
import type { ConferenceRealtimeCheckpoint } from './conferenceCheckpoint.ts';
import { deleteConferenceRealtimeCheckpoint, saveConferenceCheckpoint } from './keepCheckpoint.ts';
import { loadConferenceRealtimeCheckpoint } from './loadCheckpoint.ts';

let sessions = 0;

/** Returns a new session for each test, because all tests run in the same page. */
const newTarget = (): ConferenceRecordingTarget => ({
  conference_id: 1,
  conference_slug: 'summit',
  conference_name: 'Summit',
  session_id: (sessions += 1),
  session_title: 'Opening',
});

const line = { id: '1', text: 'Welcome', translations: [] };

/**
 * The ids, the digit-only sequences and the idempotency key must stay filled, because
 * `saveConferenceCheckpoint` silently ignores an invalid checkpoint.
 */
const checkpointOf = (
  target: ConferenceRecordingTarget,
  changes: Partial<ConferenceRealtimeCheckpoint> = {},
): ConferenceRealtimeCheckpoint => ({
  ownerId: 1,
  target,
  sessionId: `session-${target.session_id}`,
  responseSequence: '7',
  audioSequence: '40',
  traceId: '',
  runId: 'run',
  identity: { title: '', occurredAt: '', timeZone: '', idempotencyKey: 'key' },
  segments: [line],
  liveSummary: emptyLiveSummary,
  updatedAt: Date.now(),
  ...changes,
});

const storedOf = (target: ConferenceRecordingTarget) =>
  readCheckpoint(conferenceCheckpointKey(1, target));

test('continues with the stored transcript after a reload, and for two minutes in the same session', async () => {
  const target = newTarget();
  saveConferenceCheckpoint(checkpointOf(target), true);
  // Saving returns before the database write ends. A load that came too early would find only the
  // copy, and so no lines and sequence "0".
  await expect.poll(() => storedOf(target)).toBeTruthy();
  const now = Date.now();
  // For session 1 and broadcast 9, the key `1:1:1:9` finds nothing, so the load falls back to
  // `1:1:1`.
  const load = (after: number, broadcast_id?: number) =>
    loadConferenceRealtimeCheckpoint(1, { ...target, broadcast_id }, now + after);
  const goesOn = { segments: [line], responseSequence: '7', audioSequence: '40' };
  expect(await load(60_000)).toMatchObject({ ...goesOn, resumeSameSession: true });
  // 300 seconds exceed the 120 for the same session, but not the 24 hours after which the
  // transcript is dropped.
  expect(await load(300_000)).toMatchObject({ ...goesOn, resumeSameSession: false });
  // The checkpoint has no broadcast, because the broadcast was opened after the recording had begun.
  expect(await load(60_000, 9)).toMatchObject({ ...goesOn, target: { broadcast_id: 9 } });
  expect(await loadConferenceRealtimeCheckpoint(2, target, now)).toBeUndefined();
});

test('requests all lines from the service again if they were not stored', async () => {
  const target = newTarget();
  // Without `true`, only the copy is written now, and the database follows after 500 ms. The load
  // must happen before that, while the database still holds the other session.
  saveConferenceCheckpoint(checkpointOf(target, { sessionId: 'next' }));
  await writeCheckpoint(conferenceCheckpointKey(1, target), checkpointOf(target));
  expect(await loadConferenceRealtimeCheckpoint(1, target)).toMatchObject({
    sessionId: 'next',
    responseSequence: '0',
    segments: [],
  });
});

test('deletes a checkpoint from the future', async () => {
  const target = newTarget();
  // Saving checks the checkpoint against its own `updatedAt`, so it passes. Loading uses the real
  // clock, where 30 seconds exceed the tolerance of 10.
  saveConferenceCheckpoint(checkpointOf(target, { updatedAt: Date.now() + 30_000 }), true);
  await expect.poll(() => storedOf(target)).toBeTruthy();
  expect(await loadConferenceRealtimeCheckpoint(1, target)).toBeUndefined();
  expect(await storedOf(target)).toBeUndefined();
});

test('deletes a checkpoint that is still being written', async () => {
  const target = newTarget();
  saveConferenceCheckpoint(checkpointOf(target), true);
  // The deletion waits for the running write, which could otherwise store the checkpoint again
  // afterwards.
  await deleteConferenceRealtimeCheckpoint(1, target);
  expect(await loadConferenceRealtimeCheckpoint(1, target)).toBeUndefined();
});

test('writes only the changed lines, and reads all of them after a reload', async () => {
  const target = newTarget();
  const key = conferenceCheckpointKey(1, target);
  // Makes 12 full parts of 100 lines, and 50 newest lines that stay in the checkpoint itself.
  const segments = Array.from({ length: 1250 }, (_, index) => ({ ...line, id: `${index}` }));
  await writeCheckpoint(key, checkpointOf(target, { segments }));
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  // The spread keeps the same line objects, and parts are compared by identity. So only the
  // checkpoint with its 51 newest lines is written.
  const longer = checkpointOf(target, { segments: [...segments, { ...line, id: 'last' }] });
  await writeCheckpoint(key, longer);
  const written = JSON.stringify(put.mock.calls);
  put.mockRestore();
  expect(written.length).toBeLessThan(JSON.stringify(segments).length / 10);
  expect(await readCheckpoint(key)).toEqual(longer);

  const corrected = checkpointOf(target, {
    segments: segments.with(3, { ...line, text: 'Hello' }),
  });
  await writeCheckpoint(key, corrected);
  expect(await readCheckpoint(key)).toEqual(corrected);
  await removeCheckpoint(`${key}#1`);
  const left = corrected.segments.toSpliced(100, 100);
  expect(await readCheckpoint(key)).toEqual({ ...corrected, segments: left });
  await deleteConferenceRealtimeCheckpoint(1, target);
  expect(await readCheckpoint(key)).toBeUndefined();
});
