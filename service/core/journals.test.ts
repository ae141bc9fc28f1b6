/*
 * Starts a `State` on temporary folders that hold hand-written journals and checks which items
 * arrive. `takeOver` writes the journals, opens the state and expects the journals to be gone
 * afterwards, so the first three tests only compare items and numbers. The last test instead makes
 * `writeSync` fail after a growing number of writes, and starts a second time on what is left.
 */
import fs, { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { expect, onTestFinished, test, vi } from 'vitest';
import { State } from './state.ts';

/**
 * The checksum covers only the JSON before the tab. Without a second argument, as in `line('3')`,
 * the entry is `["3"]`, which deletes the item.
 */
const line = (...entry: unknown[]) => `${JSON.stringify(entry)}\t${crc32(JSON.stringify(entry))}`;

/** The notes of a folder with such journals, and the number of the next account. */
function takeOver(journals: Record<string, string[]>) {
  vi.spyOn(console, 'warn').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-journals-'));
  for (const [kind, lines] of Object.entries(journals))
    writeFileSync(join(folder, `${kind}.jsonl`), lines.join('\n'));
  const state = new State(folder);
  onTestFinished(() => {
    state.close();
    rmSync(folder, { recursive: true });
  });
  expect(readdirSync(folder).filter((file) => file.endsWith('.jsonl'))).toEqual([]);
  return { state, notes: state.table<{ uid: number; text: string }>('note') };
}

const numbers = [line('all', 0), line('account', 7)];

test('the last word on each item counts, also behind a long one', () => {
  // Each `ä` takes two bytes, so this line has over 10,000,000 bytes and spans several pieces of
  // 4,194,304 bytes. It arrives intact only if the pieces are joined before they are decoded.
  const long = 'ä'.repeat(5_000_000);
  const { state, notes } = takeOver({
    note: [
      line('1', { uid: 1, text: 'old' }),
      line('2', { uid: 2, text: long }),
      line('3', { uid: 1, text: 'gone' }),
      line('1', { uid: 1, text: 'new' }),
      line('3'),
      JSON.stringify(['4', { uid: 1, text: 'without a checksum' }]),
    ],
    numbers,
  });
  expect(notes.all().map(({ text }) => text)).toEqual(['new', long, 'without a checksum']);
  expect(notes.of(1)).toHaveLength(2);
  expect(state.nextId('account')).toBe(8);
});

test('a damaged line is set aside, and all others stay', () => {
  const whole = line('1', { uid: 1, text: 'first' });
  // The altered line keeps its old checksum and has the same id as the whole one, so accepting it
  // would overwrite `first`. Three lines are damaged, but the journal gives a single warning.
  const { notes } = takeOver({
    note: [whole, whole.replace('first', 'f1rst'), '["2",{"uid":1,"te', '\0\0\0'],
    numbers,
  });
  expect(notes.all()).toEqual([{ uid: 1, text: 'first' }]);
  expect(console.warn).toHaveBeenCalledOnce();
});

// With either journal, only the note of user 7 shows that 7 is taken. Believing the altered entry
// `["account",5]` would give 6.
test.each([
  ['lost', {}],
  ['damaged', { numbers: numbers.map((each) => each.replace('7', '5')) }],
])('no number is given twice, also when the journal of numbers is %s', (_what, journals) => {
  const { state } = takeOver({ ...journals, note: [line('a', { uid: 7 })] });
  expect(state.nextId('account')).toBe(8);
});

test('whenever the disk is full, the next start takes over everything', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-journals-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const lines = Array.from({ length: 700 }, (_, id) => line(String(id), { text: 'x'.repeat(200) }));
  // Taken before the spy is set, so that the mock can call the real function.
  const { writeSync } = fs;
  for (let room = 20, isFull = true; isFull; room += 40) {
    for (const file of readdirSync(folder)) rmSync(join(folder, file), { recursive: true });
    writeFileSync(join(folder, 'note.jsonl'), lines.join('\n'));
    let writes = 0;
    const disk = vi.spyOn(fs, 'writeSync').mockImplementation((...values: unknown[]) => {
      writes += 1;
      if (writes > room) throw new Error('No space left');
      return (writeSync as (...all: unknown[]) => number)(...values);
    });
    // Named imports of `writeSync` see the mock, and later its removal, only after this call.
    syncBuiltinESMExports();
    try {
      new State(folder).close();
      isFull = false;
    } catch {
      // Ends the loop if the start still fails at a room of 1020, for instance for another reason
      // than the full disk.
      expect(room).toBeLessThan(1000);
    }
    disk.mockRestore();
    syncBuiltinESMExports();
    const next = new State(folder);
    // Holds after a failed first start as well as after the successful one that ends the loop.
    expect(next.table('note').ids()).toHaveLength(lines.length);
    next.close();
  }
});
