import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { watchDisk } from '../testDisk.ts';
import { Database } from './database.ts';
import { isCopyDue } from './databaseFiles.ts';
import { State } from './state.ts';

let folder: string;
let state: State;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorlane-state-'));
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  state.close();
  vi.restoreAllMocks();
  vi.useRealTimers();
  rmSync(folder, { recursive: true, force: true });
});

interface Note {
  uid: number;
  text: string;
}

/** The notes as the next start finds them. */
function notes() {
  state?.close();
  state = new State(folder);
  return state.table<Note>('note');
}
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);

const main = () => join(folder, 'vorlane.db');
const copy = () => join(folder, 'vorlane.copy.db');

/** Whoever is killed leaves no sign that all was well. */
const kill = () => rmSync(join(folder, 'vorlane.sound'), { force: true });

/** From now on it is tomorrow, and the copy is of another day. */
const makeCopyOld = () => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 25 * 3_600_000 });

/** As a disk does that forgets: a few letters are others, wherever the words stand. */
function spoil(file: string, words: string) {
  const bytes = readFileSync(file);
  for (let at = bytes.indexOf(words); at >= 0; at = bytes.indexOf(words, at + 1)) bytes[at] = 88;
  writeFileSync(file, bytes);
}

/** Nobody meets it who does not read the note. */
function damageLongNote(text: string) {
  state.close();
  const bytes = readFileSync(main());
  const middle = bytes.indexOf(text.slice(0, 4000));
  writeFileSync(main(), bytes.fill(0, middle, middle + 50_000));
}

/** A copy that has only the first note; the second came later, and a session has ended since. */
function putTwoNotes() {
  notes().put(1, { uid: 1, text: 'first' });
  state.table('sessions').put('ended since', { uid: 1 });
  notes().put(2, { uid: 1, text: 'second' });
  state.table('sessions').delete('ended since');
  state.nextId('account');
  state.close();
}

test.each<[what: string, damage: (file: string) => void]>([
  ['lost', (file) => rmSync(file)],
  ['empty', (file) => writeFileSync(file, '')],
  ['no database', (file) => writeFileSync(file, 'x'.repeat(10_000))],
  ['cut off', (file) => writeFileSync(file, readFileSync(file).subarray(0, 5000))],
  ['full of zeros', (file) => writeFileSync(file, readFileSync(file).fill(0, 4096))],
])('when the file is %s, its copy takes its place, and no number comes again', (_what, damage) => {
  putTwoNotes();
  damage(main());
  const after = notes();
  expect(textsOf(after)).toEqual(['first']);
  expect(console.warn).toHaveBeenCalledWith(expect.stringMatching(/copy of .*\d/));
  expect(state.nextId('account')).toBeGreaterThan(1);
  expect(state.table('sessions').ids()).toEqual([]);
  after.put(3, { uid: 1, text: 'third' });
  expect(textsOf(notes())).toEqual(['first', 'third']);
});

test.each<[when: string, happens: () => void]>([
  ['somebody has met it', () => expect(() => notes().all()).toThrow('malformed')],
  ['the service was killed', kill],
  ['a new copy is due', makeCopyOld],
])('when %s, damage in the midst of the file is found by the next start', (_when, happens) => {
  putTwoNotes();
  const long = 'x'.repeat(100_000);
  notes().put(3, { uid: 1, text: long });
  damageLongNote(long);
  happens();
  expect(textsOf(notes())).toEqual(['first']);
});

test('what was taken back stays so when the copy takes the place of the file', () => {
  const accounts = () => state.table<{ password: string }>('accounts');
  const before = notes();
  for (const text of ['kept', 'deleted']) before.put(text, { uid: 1, text });
  accounts().put(1, { password: 'old' });
  notes();
  accounts().put(1, { password: 'new' });
  const refuse = () => {
    accounts().put(1, { password: 'refused' });
    throw new Error('Refused');
  };
  expect(() => state.withCopy(refuse)).toThrow('Refused');
  expect(() => state.together(refuse)).toThrow('Refused');
  const table = state.table<Note>('note');
  state.withCopy(() => table.delete('deleted'));
  // That it was written anew is no reason to lose what it was.
  table.delete('kept');
  table.put('kept', { uid: 1, text: 'changed' });
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['kept']);
  expect(accounts().all()).toEqual([{ password: 'new' }]);
});

test('a copy that cannot be told what was taken back is made anew', () => {
  putTwoNotes();
  notes();
  // As long as this is in the way, the copy cannot be opened.
  mkdirSync(`${copy()}-wal`);
  state.table('sessions').put('ended', { uid: 1 });
  state.table('sessions').delete('ended');
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  expect(state.table('sessions').ids()).toEqual([]);
});

test('a service that runs for days has a copy of the last one, without what was taken back meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  putTwoNotes();
  notes();
  state.table('sessions').put('ends soon', { uid: 1 });
  vi.advanceTimersByTime(25 * 3_600_000);
  state.table('sessions').delete('ends soon');
  await expect.poll(() => isCopyDue(folder), { timeout: 60_000 }).toBe(false);
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  expect(state.table('sessions').ids()).toEqual([]);
}, 70_000);

test('what still goes on at the end leaves the copy alone', () => {
  putTwoNotes();
  state.table('sessions').delete('late');
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first']);
});

test('who deletes their account takes nothing from others, also where damage was not seen yet', async () => {
  const long = 'x'.repeat(100_000);
  notes().put(1, { uid: 1, text: long });
  state.table<Note>('note').put(2, { uid: 2, text: 'secret' });
  notes();
  damageLongNote(long);
  notes();
  await state.forget(2);
  expect(() => textsOf(state.table<Note>('note'))).toThrow('malformed');
  expect(textsOf(notes())).toEqual([long]);
});

test('whenever a start is killed while the copy takes its place, no number comes again', async () => {
  putTwoNotes();
  writeFileSync(main(), 'x'.repeat(10_000));
  const left: string[] = [];
  const keep = () => {
    left.push(`${folder}-${left.length}`);
    cpSync(folder, left.at(-1)!, { recursive: true });
  };
  await watchDisk(keep, async () => void notes());
  expect(left.length).toBeGreaterThan(10);
  for (const each of left) {
    const next = new State(each);
    expect(next.nextId('account')).toBeGreaterThan(1);
    next.close();
    rmSync(each, { recursive: true });
  }
});

test('whenever the disk is full while the copy takes its place, no number comes again', async () => {
  putTwoNotes();
  writeFileSync(main(), 'x'.repeat(10_000));
  const broken = `${folder}-broken`;
  onTestFinished(() => rmSync(broken, { recursive: true, force: true }));
  let isFull = true;
  for (let room = 0; isFull; room += 1) {
    rmSync(broken, { recursive: true, force: true });
    cpSync(folder, broken, { recursive: true });
    let changes = 0;
    const write = () => {
      changes += 1;
      const failure = new Error('No space left');
      // Files can still be moved and removed.
      if (changes > room && !/moveIntoPlace|removeDatabase/.test(failure.stack!)) throw failure;
    };
    await watchDisk(write, async () => {
      try {
        new State(broken).close();
      } catch {
        // The next start has more room.
      }
    });
    isFull = changes > room;
    const next = new State(broken);
    const seen = [next.nextId('account') > 1, next.table('sessions').ids()];
    next.close();
    expect([room, ...seen]).toEqual([room, true, []]);
  }
});

test('the copy is made anew once a day, and a damaged one disturbs nobody', () => {
  putTwoNotes();
  makeCopyOld();
  // A kill while it was copied has left this.
  mkdirSync(`${copy()}.new.lock`);
  notes();
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  state.close();
  writeFileSync(copy(), 'x'.repeat(10_000));
  expect(textsOf(notes())).toEqual(['first', 'second']);
});

test.each([
  { wasSearched: false, wasKilled: false },
  { wasSearched: true, wasKilled: false },
  { wasSearched: true, wasKilled: true },
])('an item that nobody can read is set aside, and all others stay: %o', (before) => {
  const table = notes();
  for (const text of ['first', 'second', 'third']) table.put(text, { uid: 1, text });
  if (before.wasSearched) table.with('text', 'first');
  // The copy is of today.
  notes();
  state.close();
  spoil(main(), '"second"}');
  if (before.wasKilled) kill();
  const after = notes();
  expect(after.with('text', 'third')).toHaveLength(1);
  expect(textsOf(after)).toEqual(['first', 'third']);
});

test('no number is given twice when the last one cannot be read', () => {
  notes().put('a', { uid: state.nextId('account'), text: '' });
  state.close();
  new Database(
    main(),
    "UPDATE items SET json = '\"1' WHERE kind = 'numbers' AND id = 'account'",
  ).close();
  notes();
  expect(state.nextId('account')).toBeGreaterThan(1);
});

test('what could not be written is not there, and spoils nothing that follows', async () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'first' });
  let room = 0;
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
  expect(room).toBeGreaterThan(5);
  expect(textsOf(table)).toEqual(['first', 'second']);
  // Whoever is killed now leaves just that.
  const left = `${folder}-left`;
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
  expect(table.latest(1, 'at')).toEqual(['2', '1', '3', '0']);
  const from = Date.parse(times[0]!);
  expect(table.latest(1, 'at', from, from + 1)).toEqual(['1', '3', '0']);
  expect(table.latest(1, 'at', from + 59_999, from + 60_000)).toEqual(['2']);
});

test('of a forgotten user not even the words are left in the folder', async () => {
  notes().put(0, { uid: 1, text: 'secret in the copy' });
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
  expect(table.of(1).map(({ text }) => text[0])).toEqual(['1', '2']);
});
