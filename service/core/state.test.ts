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
  state?.close();
  state = new State(folder);
  return state.table<Note>('note');
}
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);

/** As a disk does that forgets: a few letters are others, wherever the words stand. */
function spoil(file: string, words: string) {
  const bytes = readFileSync(file);
  for (let at = bytes.indexOf(words); at >= 0; at = bytes.indexOf(words, at + 1)) bytes[at] = 88;
  writeFileSync(file, bytes);
}

/** Zeros from here on, but for the first page. */
const wipe = (file: string) => {
  const bytes = readFileSync(file);
  writeFileSync(file, bytes.fill(0, 4096));
};

/** Zeros in the one page that holds the words. */
function wipePage(name: string, words: string) {
  const pageLength = 4096;
  const bytes = readFileSync(join(folder, name));
  const start = Math.floor(bytes.indexOf(words) / pageLength) * pageLength;
  writeFileSync(join(folder, name), bytes.fill(0, start, start + pageLength));
}

/** So many that each page holds a few. */
const longTexts = Array.from({ length: 100 }, (_, id) => `${id} ${'x'.repeat(1000)}`);

function putLongTexts() {
  const table = notes();
  longTexts.forEach((text, id) => table.put(id, { uid: 1, text }));
  state.close();
}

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

test.each(['vorlane.db', 'vorlane.copy.db'])(
  'nothing is lost and nothing comes back when a power cut took the last changes from %s',
  (name) => {
    const file = join(folder, name);
    for (const id of [1, 2, 3]) notes().put(id, { uid: 1, text: `${id}` });
    state.close();
    const earlier = readFileSync(file);
    const table = notes();
    table.put(1, { uid: 1, text: 'changed' });
    table.put(4, { uid: 1, text: 'new' });
    table.delete(4);
    table.delete(2);
    state.close();
    writeFileSync(file, earlier);
    expect(textsOf(notes())).toEqual(['changed', '3']);
    state.close();
    rmSync(join(folder, 'vorlane.db'));
    expect(textsOf(notes())).toEqual(['changed', '3']);
  },
);

test('a damaged file keeps nobody from going on while the disk is full', async () => {
  putLongTexts();
  wipePage('vorlane.db', '"20 x');
  const table = notes();
  const fail = () => {
    throw new Error('No space left');
  };
  await watchDisk(fail, async () => expect(textsOf(table)).toEqual(longTexts));
  table.put(100, { uid: 1, text: 'There is room again' });
  state.close();
  rmSync(join(folder, 'vorlane.copy.db'));
  expect(textsOf(notes())).toEqual([...longTexts, 'There is room again']);
});

test('damage that is met in the middle of a change is mended after it', () => {
  putLongTexts();
  wipePage('vorlane.db', '"20 x');
  const table = notes();
  const change = () => state.together(() => table.put(20, { uid: 1, text: 'changed' }));
  expect(change).toThrow('malformed');
  change();
  expect(textsOf(table)).toContain('changed');
});

test.each([
  ['', '', wipePage],
  [', in one of them in a word only', '', (name: string) => spoil(join(folder, name), '"80 x')],
  [
    ', also after a kill between the two',
    "INSERT INTO items (kind, id, change, checksum, json) VALUES ('draft', 1, 1, 0, '')",
    wipePage,
  ],
])('nothing is lost when each of the two files is damaged at another place%s', (...kind) => {
  const [, left, damage] = kind;
  notes();
  state.close();
  new Database(join(folder, 'vorlane.copy.db'), left).close();
  putLongTexts();
  wipePage('vorlane.db', '"20 x');
  damage('vorlane.copy.db', '"80 x');
  expect(textsOf(notes())).toEqual(longTexts);
  expect(textsOf(notes())).toEqual(longTexts);
});

test('an item that is damaged in both files is set aside, and all others stay', () => {
  const before = notes();
  for (const text of ['first', 'second', 'third']) before.put(text, { uid: 1, text });
  state.close();
  for (const file of ['vorlane.db', 'vorlane.copy.db']) spoil(join(folder, file), 'second"}');
  const after = notes();
  expect(after.with('text', 'third')).toHaveLength(1);
  expect(textsOf(after)).toEqual(['first', 'third']);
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
  notes();
  state.close();
  const brokenOff =
    "INSERT INTO items (kind, id, owner, json) VALUES ('note', 3, 1, 'secret draft')";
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
