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
import { isBackupDue } from './backupFile.ts';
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

/** Restarts the state, and returns its table of notes. */
function notes() {
  state?.close();
  state = new State(folder);
  return state.table<Note>('note');
}
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);

const main = () => join(folder, 'vorlane.db');
const backup = () => join(folder, 'vorlane.copy.db');

/** Removes the file that a regular end leaves, as if the process had been killed. */
const kill = () => rmSync(join(folder, 'vorlane.sound'), { force: true });

/** Sets the clock to the next day, so that a new backup is due. */
const makeBackupOld = () =>
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 25 * 3_600_000 });

/** Changes a letter wherever these words are in the file, as a faulty disk does. */
function spoil(file: string, words: string) {
  const bytes = readFileSync(file);
  for (let at = bytes.indexOf(words); at >= 0; at = bytes.indexOf(words, at + 1)) bytes[at] = 88;
  writeFileSync(file, bytes);
}

/** Damages a part of the file that is read only together with this note. */
function damageLongNote(text: string) {
  state.close();
  const bytes = readFileSync(main());
  const middle = bytes.indexOf(text.slice(0, 4000));
  writeFileSync(main(), bytes.fill(0, middle, middle + 50_000));
}

/** Writes two notes, of which only the first is in the backup, and deletes a session that was in the backup. */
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
])('restores the backup and repeats no id if the database file is %s', (_what, damage) => {
  putTwoNotes();
  damage(main());
  const after = notes();
  expect(textsOf(after)).toEqual(['first']);
  expect(console.warn).toHaveBeenCalledWith(expect.stringMatching(/backup of .*\d/));
  expect(state.nextId('account')).toBeGreaterThan(1);
  expect(state.table('sessions').ids()).toEqual([]);
  after.put(3, { uid: 1, text: 'third' });
  expect(textsOf(notes())).toEqual(['first', 'third']);
});

test.each<[when: string, happens: () => void]>([
  ['a query has failed', () => expect(() => notes().all()).toThrow('malformed')],
  ['the service was killed', kill],
  ['a new backup is due', makeBackupOld],
])('finds damage in the middle of the file at the next start if %s', (_when, happens) => {
  putTwoNotes();
  const long = 'x'.repeat(100_000);
  notes().put(3, { uid: 1, text: long });
  damageLongNote(long);
  happens();
  expect(textsOf(notes())).toEqual(['first']);
});

test('keeps deletions and new passwords when the backup is restored', () => {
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
  expect(() => state.withBackup(refuse)).toThrow('Refused');
  expect(() => state.transact(refuse)).toThrow('Refused');
  const table = state.table<Note>('note');
  state.withBackup(() => table.delete('deleted'));
  // This deletion doesn't have to be kept, so the backup still contains the first version of the note.
  table.delete('kept');
  table.put('kept', { uid: 1, text: 'changed' });
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['kept']);
  expect(accounts().all()).toEqual([{ password: 'new' }]);
});

test("makes a new backup if a deletion can't be applied to the former one", () => {
  putTwoNotes();
  notes();
  // This folder prevents the backup from being opened.
  mkdirSync(`${backup()}-wal`);
  state.table('sessions').put('ended', { uid: 1 });
  state.table('sessions').delete('ended');
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  expect(state.table('sessions').ids()).toEqual([]);
});

test('makes a new backup every day while the service runs, without what was deleted at the same time', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  putTwoNotes();
  notes();
  state.table('sessions').put('ends soon', { uid: 1 });
  vi.advanceTimersByTime(25 * 3_600_000);
  state.table('sessions').delete('ends soon');
  await expect.poll(() => isBackupDue(folder), { timeout: 60_000 }).toBe(false);
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  expect(state.table('sessions').ids()).toEqual([]);
}, 70_000);

test('leaves the backup as it is after the state was closed', () => {
  putTwoNotes();
  state.table('sessions').delete('late');
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first']);
});

test('deletes only the data of one user, even if there is damage that was not noticed yet', async () => {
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

test('repeats no id if the service is killed while the backup is being restored', async () => {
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

test('repeats no id if the disk is full while the backup is being restored', async () => {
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
      // On a full disk, files can still be moved and removed.
      if (changes > room && !/moveIntoPlace|removeDatabase/.test(failure.stack!)) throw failure;
    };
    await watchDisk(write, async () => {
      try {
        new State(broken).close();
      } catch {
        // The next start has more space.
      }
    });
    isFull = changes > room;
    const next = new State(broken);
    const seen = [next.nextId('account') > 1, next.table('sessions').ids()];
    next.close();
    expect([room, ...seen]).toEqual([room, true, []]);
  }
});

test('makes a new backup once a day, and works without the backup if it is damaged', () => {
  putTwoNotes();
  makeBackupOld();
  // A process that was killed while it made a backup leaves this lock behind.
  mkdirSync(`${backup()}.new.lock`);
  notes();
  state.close();
  rmSync(main());
  expect(textsOf(notes())).toEqual(['first', 'second']);
  state.close();
  writeFileSync(backup(), 'x'.repeat(10_000));
  expect(textsOf(notes())).toEqual(['first', 'second']);
});

test.each([
  { wasSearched: false, wasKilled: false },
  { wasSearched: true, wasKilled: false },
  { wasSearched: true, wasKilled: true },
])('sets an unreadable item aside and keeps all others: %o', (before) => {
  const table = notes();
  for (const text of ['first', 'second', 'third']) table.put(text, { uid: 1, text });
  if (before.wasSearched) table.with('text', 'first');
  // This restart makes the backup of today.
  notes();
  state.close();
  spoil(main(), '"second"}');
  if (before.wasKilled) kill();
  const after = notes();
  expect(after.with('text', 'third')).toHaveLength(1);
  expect(textsOf(after)).toEqual(['first', 'third']);
});

test("repeats no id if the counter for new ids can't be read", () => {
  notes().put('a', { uid: state.nextId('account'), text: '' });
  state.close();
  new Database(
    main(),
    "UPDATE items SET json = '\"1' WHERE kind = 'numbers' AND id = 'account'",
  ).close();
  notes();
  expect(state.nextId('account')).toBeGreaterThan(1);
});

test("leaves everything as it was if an item can't be written, and can write it later", async () => {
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
  expect(table.latest(1, 'at')).toEqual(['2', '1', '3', '0']);
  const from = Date.parse(times[0]!);
  expect(table.latest(1, 'at', from, from + 1)).toEqual(['1', '3', '0']);
  expect(table.latest(1, 'at', from + 59_999, from + 60_000)).toEqual(['2']);
});

test('leaves no words of a deleted user in the folder', async () => {
  notes().put(0, { uid: 1, text: 'secret in the backup' });
  const table = notes();
  table.put(1, { uid: 1, text: 'secret' });
  table.put(2, { uid: 2, text: 'kept' });
  table.put(1, { uid: 1, text: 'secret, too' });
  await state.forget(1);
  // Another device of the user doesn't know of the deletion yet.
  table.put(3, { uid: 1, text: 'secret at last' });
  expect(textsOf(table)).toEqual(['kept']);
  const files = readdirSync(folder, { withFileTypes: true }).filter((file) => file.isFile());
  const words = files.map(({ name }) => readFileSync(join(folder, name), 'latin1')).join();
  expect(words).toContain('kept');
  expect(words).not.toContain('secret');
});

test('reads items from the disk again after they were removed from memory', () => {
  const long = 'x'.repeat(12_000_000);
  const table = notes();
  for (const id of [1, 2, 3, 4]) table.put(id, { uid: id % 2, text: id + long });
  table.put(2, { uid: 1, text: '2' });
  table.delete(3);
  expect(table.all().map(({ text }) => text[0])).toEqual(['1', '2', '4']);
  expect(table.of(1).map(({ text }) => text[0])).toEqual(['1', '2']);
});

test('signs the same text differently for each purpose, so that no signature can replace another', () => {
  notes();
  expect(state.sign('invitation', 'text')).not.toBe(state.sign('access token', 'text'));
});
