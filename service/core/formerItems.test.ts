/*
 * Writes data in older layouts, a SQLite file or one journal per kind, and checks what is left
 * once a State is opened on the folder. The files must be written before that, as the tests expect
 * the takeover to be done when `open` returns. RunEvents then reads the remaining events through
 * the same State.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RunEvents } from '../summary/runEvents.ts';
import { State } from './state.ts';

type Kept = [kind: string, id: string, json: object];

// Without `void`, Vitest would take the returned mock for a cleanup function and call it.
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue());

function newFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-former-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

/** What the former version wrote into one of its two files. */
function write(file: string, kept: Kept[]) {
  // Sets no auto_vacuum, so it stays at SQLite's default of 0, by which isFormer knows such a
  // file.
  const former = new sqlite.Database(file);
  former.exec(`
    CREATE TABLE items (
      place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, checksum INTEGER, json TEXT,
      UNIQUE (kind, id)
    );
    CREATE INDEX changes ON items (change, kind, id, owner);
  `);
  for (const [index, [kind, id, json]] of kept.entries())
    former.run(
      'INSERT INTO items (kind, id, owner, change, checksum, json) VALUES (?, ?, 1, ?, 0, ?)',
      [kind, id, index + 1, JSON.stringify(json)],
    );
  former.close();
}

function open(folder: string) {
  const state = new State(folder);
  // Vitest runs these callbacks in reverse order, so the state is closed before its folder is
  // removed.
  onTestFinished(() => state.close());
  return state;
}

/**
 * Numbered from 1 in each run. Of asrPartial (1, 4, 6) and liveSummary (3, 5) only the last
 * counts, while asrFinal (2) is never outdated, so 2, 5 and 6 stay.
 */
const told = ['asrPartial', 'asrFinal', 'liveSummary', 'asrPartial', 'liveSummary', 'asrPartial'];
const events = ['run-1', 'run-2'].flatMap((runId) =>
  told.map((event, place): Kept => {
    const item = { runId, sequence: String(place + 1), [event]: {} };
    return ['run_event', `${runId} ${place + 1}`, { uid: 1, item }];
  }),
);
const kept: Kept[] = [
  ['answers', '1 PATCH /moments/7 key', { uid: 1 }],
  ['note', 'a', { uid: 1 }],
  ...events,
];

test.each([
  ['in a database', (folder: string) => write(join(folder, 'vorlane.db'), kept)],
  [
    'in journals',
    (folder: string) => {
      for (const kind of new Set(kept.map(([each]) => each))) {
        const lines = kept.filter(([each]) => each === kind);
        const journal = lines.map(([, id, json]) => JSON.stringify([id, json])).join('\n');
        writeFileSync(join(folder, `${kind}.jsonl`), journal);
      }
    },
  ],
])('what earlier versions kept %s is taken over, but for what is outdated', (_where, keep) => {
  const folder = newFolder();
  keep(folder);
  const state = open(folder);
  // The answer is dropped because its id contains " /moments"; the note stays.
  expect([state.table('note').ids(), state.table('answers').ids()]).toEqual([['a'], []]);
  const runs = new RunEvents(state);
  for (const runId of ['run-1', 'run-2']) {
    const log = runs.of(runId);
    const left = log.events.map(({ event, sequence }) => `${sequence} ${event.case}`);
    expect(left).toEqual(['2 asrFinal', '5 liveSummary', '6 asrPartial']);
    expect(runs.summaryOf(1, runId)).toBeDefined();
    // Who follows the run has heard the sixth.
    runs.add(1, runId, { case: 'asrFinal', value: {} });
    // Numbering goes on from the highest sequence, 6, not from the three events left.
    expect(log.last).toBe(7);
  }
});

test('of two files that a power cut has left, the newer one counts', () => {
  const folder = newFolder();
  write(join(folder, 'vorlane.db'), kept);
  // The extra note gets change 15, while the other file ends at 14.
  write(join(folder, 'vorlane.copy.db'), [...kept, ['note', 'b', { uid: 1 }]]);
  expect(open(folder).table('note').ids()).toEqual(['a', 'b']);
});
