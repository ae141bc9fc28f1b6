/*
 * Tests the state against a real folder, which is new for each test and removed afterwards.
 * `notes` opens the state and can be called again in the same test, which shows what was really
 * stored and not just kept in memory.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { watchDisk } from '../testDisk.ts';
import { State } from './state.ts';

let folder: string;
let state: State;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorlane-state-'));
});
afterEach(() => {
  state.close();
  rmSync(folder, { recursive: true, force: true });
});

interface Note {
  uid: number;
  text: string;
}

/** Restarts the state, and returns its table of notes. */
function notes() {
  // In a later test, this is still the state of the test before, which `afterEach` has already
  // closed. So closing twice must do no harm.
  state?.close();
  state = new State(folder);
  return state.table<Note>('note');
}
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);

test('ignores changes and finds nothing after it was closed, because work may still be running', () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'first' });
  state.close();
  table.put(2, { uid: 1, text: 'late' });
  table.delete(1);
  expect(textsOf(table)).toEqual([]);
  // The reopened folder shows that neither the late item nor the late deletion reached the disk.
  expect(textsOf(notes())).toEqual(['first']);
});

test("leaves everything as it was if an item can't be written, and can write it later", async () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'first' });
  let room = 0;
  // `room` is the number of disk changes that succeed before one fails. It grows by one per
  // attempt, so the write is interrupted at its first change, then at its second, and so on until
  // it gets through.
  for (let isWritten = false; !isWritten; room += 1) {
    let changes = 0;
    const write = () => {
      changes += 1;
      if (changes > room) throw new Error('No space left');
    };
    await watchDisk(write, async () => {
      try {
        table.put(2, { uid: 1, text: 'second' });
        isWritten = true;
      } catch {
        expect(textsOf(table)).toEqual(['first']);
      }
    });
  }
  // If `write` were never called, the first attempt would succeed and `room` would end at 1,
  // having tested no failure.
  expect(room).toBeGreaterThan(5);
  expect(textsOf(table)).toEqual(['first', 'second']);
  // This is how the folder would look if the process were killed now.
  const left = `${folder}-left`;
  cpSync(folder, left, { recursive: true });
  const next = new State(left);
  expect(textsOf(next.table<Note>('note'))).toEqual(['first', 'second']);
  next.close();
  rmSync(left, { recursive: true });
});

test('sorts items by time, the latest first, whatever the precision of the times', () => {
  const table = notes() as unknown as ReturnType<typeof state.table<{ uid: number; at: string }>>;
  const times = ['00Z', '00.123Z', '59.999999Z', '00.12Z'].map((end) => `2026-03-01T10:00:${end}`);
  for (const [id, at] of times.entries()) table.put(id, { uid: 1, at });
  table.put('other', { uid: 2, at: times[0]! });
  // Sorted as plain text, “00Z” would count as later than “00.123Z”, because “Z” comes after “.”.
  expect(table.latest(1, 'at')).toEqual(['2', '1', '3', '0']);
  const from = Date.parse(times[0]!);
  // Limits are cut to whole seconds, and the last second is included. So a range of one
  // millisecond still finds 00.123 and 00.12.
  expect(table.latest(1, 'at', from, from + 1)).toEqual(['1', '3', '0']);
  expect(table.latest(1, 'at', from + 59_999, from + 60_000)).toEqual(['2']);
});

test('leaves no words of a deleted user in the folder', async () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'secret' });
  table.put(2, { uid: 2, text: 'kept' });
  // Replaces the first text, whose old bytes must vanish from the files as well.
  table.put(1, { uid: 1, text: 'secret, too' });
  await state.forget(1);
  // Another device of the user doesn't know of the deletion yet.
  table.put(3, { uid: 1, text: 'secret at last' });
  expect(textsOf(table)).toEqual(['kept']);
  const files = readdirSync(folder, { withFileTypes: true }).filter((file) => file.isFile());
  const words = files.map(({ name }) => readFileSync(join(folder, name), 'latin1')).join();
  // Shows that stored texts can be found in the raw files at all. Otherwise the next check would
  // prove nothing.
  expect(words).toContain('kept');
  expect(words).not.toContain('secret');
});

test('signs the same text differently for each purpose, so that no signature can replace another', () => {
  notes();
  expect(state.sign('invitation', 'text')).not.toBe(state.sign('access token', 'text'));
});

test('counts new ids from the number that the folder contains for all kinds', () => {
  notes();
  state.table<number>('numbers').put('all', 7);
  // “account” has no number yet, so the first id is max(0, 7) + 1 = 8. That is stored for
  // “account”, and the next is max(8, 7) + 1 = 9.
  expect([state.nextId('account'), state.nextId('account')]).toEqual([8, 9]);
});
