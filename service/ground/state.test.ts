import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { State } from './state.ts';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorlane-state-'));
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

const notes = () => new State(folder).table<{ uid: number; text: string }>('note');
const textsOf = (table: ReturnType<typeof notes>) => table.all().map(({ text }) => text);
const journal = () => join(folder, 'note.jsonl');

test.each<[what: string, damage: (lines: string) => string]>([
  ['was cut off by a full disk', (lines) => lines.replace(/cond.*$/m, '')],
  ['holds other letters', (lines) => lines.replace('second', 'sec0nd')],
  ['lost its member names', (lines) => lines.replace(/"text":("second")/, '"tex":$1')],
  ['became zeros', (lines) => lines.replace(/^.*second.*$/m, '\0\0\0')],
])('an entry that %s is set aside, and all others stay', (_what, damage) => {
  const before = notes();
  before.put(1, { uid: 1, text: 'first' });
  before.put(2, { uid: 1, text: 'second' });
  before.put(3, { uid: 1, text: 'third' });
  writeFileSync(journal(), damage(readFileSync(journal(), 'utf8')));

  const after = notes();
  after.put(4, { uid: 1, text: 'fourth' });
  expect(textsOf(notes())).toEqual(['first', 'third', 'fourth']);
  expect(readFileSync(`${journal()}.damaged`, 'utf8')).not.toContain('first');
  expect(console.warn).toHaveBeenCalledOnce();
});

test('what could not be written is not there, and spoils nothing that follows', () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'first' });
  // As a disk leaves it that was full in the middle of a line.
  writeFileSync(journal(), '\n["2",{"uid":1,"te', { flag: 'a' });
  table.put(3, { uid: 1, text: 'third' });
  expect(textsOf(notes())).toEqual(['first', 'third']);

  rmSync(folder, { recursive: true });
  expect(() => table.put(4, { uid: 1, text: 'fourth' })).toThrow('ENOENT');
  expect(() => table.delete(1)).toThrow('ENOENT');
  expect(textsOf(table)).toEqual(['first', 'third']);
});

test.each<[what: string, spoil: (file: string) => void]>([
  ['lost', (file) => rmSync(file)],
  ['damaged', (file) => writeFileSync(file, readFileSync(file, 'utf8').replaceAll('7', '5'))],
])('no number is given twice, also when the file of numbers is %s', (_what, spoil) => {
  const before = new State(folder);
  const ids = Array.from({ length: 7 }, () => before.nextId('account'));
  expect(ids).toEqual([1, 2, 3, 4, 5, 6, 7]);
  before.table('note').put('a', { uid: 7 });
  spoil(join(folder, 'numbers.jsonl'));
  expect(new State(folder).nextId('account')).toBe(8);
});

test('of a forgotten user not even the words are left in the folder', () => {
  const table = notes();
  table.put(1, { uid: 1, text: 'secret' });
  table.put(2, { uid: 2, text: 'kept' });
  new State(folder).forget(1);
  const files = readdirSync(folder).map((file) => readFileSync(join(folder, file), 'utf8'));
  expect(files.join()).toContain('kept');
  expect(files.join()).not.toContain('secret');
});
