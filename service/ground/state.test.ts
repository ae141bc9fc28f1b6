/*
 * Damages the two files of a State, or lets writes to them fail, and checks what a later start
 * still reads. Each test works in a temporary folder of its own, and `state` holds the instance
 * that is open at the moment. `notes` closes that one and opens another on the same folder, so
 * every call of it stands for a restart. Damage from outside is done after `state.close()` and
 * shows at the next `notes()`.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchDisk } from '../testDisk.ts';
import { Database } from './database.ts';
import { State } from './state.ts';

let folder: string;
let state: State;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorlane-state-'));
  // Keeps the warnings out of the output and counts them for the test of an item damaged in both
  // files.
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  state.close();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

interface Note {
  uid: number;
  text: string;
}

/** The notes as the next start finds them. */
function notes() {
  // Nothing is open yet at the very first call. Later the state may have been closed already, by a
  // test or by `afterEach`, so closing twice has to do no harm.
  state?.close();
  state = new State(folder);
  return state.table<Note>('note');
}
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);

/** As a disk does that forgets: a few letters are others, wherever the words stand. */
function spoil(file: string, words: string) {
  const bytes = readFileSync(file);
  // Only the first byte of each occurrence changes, so the file keeps its length and everything
  // else its place.
  for (let at = bytes.indexOf(words); at >= 0; at = bytes.indexOf(words, at + 1)) bytes[at] = 88;
  writeFileSync(file, bytes);
}

/** Zeros from here on, but for the first page. */
const wipe = (file: string) => {
  const bytes = readFileSync(file);
  writeFileSync(file, bytes.fill(0, 4096));
};

test.each<[what: string, damage: (file: string) => void]>([
  ['lost', (file) => rmSync(file)],
  ['empty', (file) => writeFileSync(file, '')],
  ['no database', (file) => writeFileSync(file, 'x'.repeat(10_000))],
  ['cut off', (file) => writeFileSync(file, readFileSync(file).subarray(0, 5000))],
  ['full of zeros', wipe],
  ['wrong in one word', (file) => spoil(file, 'second')],
])('nothing is lost when one of the two files is %s', (_what, damage) => {
  const texts = ['first', 'second', 'third'];
  const before = notes();
  texts.forEach((text, index) => before.put(index, { uid: 1, text }));
  // The second round damages the other file, so it succeeds only if the first round made its file
  // whole again, including the note that was added after the repair.
  for (const file of ['vorlane.db', 'vorlane.copy.db']) {
    state.close();
    damage(join(folder, file));
    const after = notes();
    expect(textsOf(after)).toEqual(texts);
    after.put(texts.length, { uid: 1, text: file });
    texts.push(file);
    expect(textsOf(notes())).toEqual(texts);
  }
});

test.each([
  ['', ''],
  [
    ', also after a kill between the two',
    "INSERT INTO items (kind, id, change, checksum, json) VALUES ('draft', 1, 1, 0, '')",
  ],
])('nothing is lost when each of the two files is damaged at another place%s', (_when, left) => {
  notes();
  state.close();
  // A row left in the copy alone shifts the places of all notes behind it. The same place then
  // holds different items in the two files, which `byItem` has to tell apart.
  new Database(join(folder, 'vorlane.copy.db'), left).close();
  const before = notes();
  // A hundred notes of about 1000 letters fill many pages, so notes 20 and 80 lie far apart and no
  // note is lost from both files.
  const texts = Array.from({ length: 100 }, (_, id) => `${id} ${'x'.repeat(1000)}`);
  texts.forEach((text, id) => before.put(id, { uid: 1, text }));
  state.close();
  const pageLength = 4096;
  for (const [file, text] of [
    ['vorlane.db', '"20 x'],
    ['vorlane.copy.db', '"80 x'],
  ] as const) {
    const bytes = readFileSync(join(folder, file));
    // Rounds down to the start of the page: a text found at 10000 lies in page 2, so bytes 8192 to
    // 12287 become zeros.
    const start = Math.floor(bytes.indexOf(text) / pageLength) * pageLength;
    writeFileSync(join(folder, file), bytes.fill(0, start, start + pageLength));
  }
  expect(textsOf(notes())).toEqual(texts);
  // The second start has to find what the first one repaired.
  expect(textsOf(notes())).toEqual(texts);
});

test('an item that is damaged in both files is set aside, and all others stay', () => {
  const before = notes();
  for (const text of ['first', 'second', 'third']) before.put(text, { uid: 1, text });
  state.close();
  // With the quote and the brace, only the end of the JSON matches. The bare word is also the id
  // of this note, which has to stay readable.
  for (const file of ['vorlane.db', 'vorlane.copy.db']) spoil(join(folder, file), 'second"}');
  expect(textsOf(notes())).toEqual(['first', 'third']);
  expect(console.warn).toHaveBeenCalledOnce();
});

test('what could not be written is not there, and spoils nothing that follows', async () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'first' });
  let room = 0;
  // `room` is how many calls of `write` succeed before the disk is full. It grows by one each
  // round, so the put fails once at each of its steps before it gets through.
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
  // Shows that the put really was interrupted. If it needs 5 calls, rooms 0 to 4 fail, room 5
  // succeeds and the last increment leaves 6. Were `write` never called, `room` would end at 1.
  expect(room).toBeGreaterThan(5);
  expect(textsOf(table)).toEqual(['first', 'second']);
  // Whoever is killed now leaves just that.
  const left = `${folder}-left`;
  // Copied while the state is still open, so nothing that closing does can help.
  cpSync(folder, left, { recursive: true });
  const next = new State(left);
  expect(textsOf(next.table<Note>('note'))).toEqual(['first', 'second']);
  next.close();
  rmSync(left, { recursive: true });
});

test('the latest come first, however exactly their times were written', () => {
  const table = notes() as unknown as ReturnType<typeof state.table<{ uid: number; at: string }>>;
  const times = ['00Z', '00.123Z', '59.999999Z', '00.12Z'].map((end) => `2026-03-01T10:00:${end}`);
  for (const [id, at] of times.entries()) table.put(id, { uid: 1, at });
  table.put('other', { uid: 2, at: times[0]! });
  // Sorted as text, "00Z" would come after "00.123Z", because "Z" follows the point. As times, the
  // order is 59.999999, 0.123, 0.12 and 0 seconds. The note of user 2 stays out.
  expect(table.latest(1, 'at')).toEqual(['2', '1', '3', '0']);
  const from = Date.parse(times[0]!);
  expect(table.latest(1, 'at', from, from + 1)).toEqual(['1', '3', '0']);
  expect(table.latest(1, 'at', from + 59_999, from + 60_000)).toEqual(['2']);
});

test('of a forgotten user not even the words are left in the folder', async () => {
  notes();
  state.close();
  const brokenOff =
    "INSERT INTO items (kind, id, owner, json) VALUES ('note', 3, 1, 'secret draft')";
  // Puts a row of user 1 into the copy only, as a write that broke off would; forgetting has to
  // reach it too.
  new Database(join(folder, 'vorlane.copy.db'), brokenOff).close();
  const table = notes();
  table.put(1, { uid: 1, text: 'secret' });
  table.put(2, { uid: 2, text: 'kept' });
  table.put(1, { uid: 1, text: 'secret, too' });
  await state.forget(1);
  // Another device has not heard of it yet.
  table.put(3, { uid: 1, text: 'secret at last' });
  expect(textsOf(table)).toEqual(['kept']);
  const files = readdirSync(folder, { withFileTypes: true }).filter((file) => file.isFile());
  const words = files.map(({ name }) => readFileSync(join(folder, name), 'latin1')).join();
  // Proves that the search finds words in these files at all; otherwise the next line would say
  // nothing.
  expect(words).toContain('kept');
  expect(words).not.toContain('secret');
});

test('what was looked at and let go of again comes back from the disk', () => {
  const long = 'x'.repeat(12_000_000);
  const table = notes();
  for (const id of [1, 2, 3, 4]) table.put(id, { uid: id % 2, text: id + long });
  table.put(2, { uid: 1, text: '2' });
  table.delete(3);
  expect(table.all().map(({ text }) => text[0])).toEqual(['1', '2', '4']);
  // Note 2 first belonged to user 0 and was then put again for user 1, so it has to appear under
  // its new owner. Note 3 was deleted.
  expect(table.of(1).map(({ text }) => text[0])).toEqual(['1', '2']);
});
