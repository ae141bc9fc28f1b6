import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';
import { expect, onTestFinished, test, vi } from 'vitest';
import { State } from './state.ts';

test('what the former version kept is taken over, but for what is outdated', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-former-'));
  const former = new sqlite.Database(join(folder, 'vorlane.db'));
  former.exec(`
    CREATE TABLE items (
      place INTEGER PRIMARY KEY, kind TEXT, id TEXT, owner INTEGER, change INTEGER, checksum INTEGER, json TEXT,
      UNIQUE (kind, id)
    );
    CREATE INDEX changes ON items (change, kind, id, owner);
  `);
  const said = ['asrPartial', 'asrFinal', 'liveSummary', 'liveSummary'];
  const events = ['run-1', 'run-2'].flatMap((runId) =>
    said.map((event, place) => {
      const id = `${runId} ${place + 1}`;
      return ['run_event', id, { uid: 1, item: { runId, sequence: id.slice(6), [event]: {} } }];
    }),
  );
  const kept = [
    ['answers', '1 PATCH /moments/7 key', { uid: 1 }],
    ['note', 'a', { uid: 1 }],
    ...events,
  ];
  for (const [kind, id, json] of kept)
    former.run(
      'INSERT INTO items (kind, id, owner, change, checksum, json) VALUES (?, ?, 1, 1, 0, ?)',
      [kind as string, id as string, JSON.stringify(json)],
    );
  former.close();

  const state = new State(folder);
  onTestFinished(() => {
    state.close();
    rmSync(folder, { recursive: true });
  });
  expect([state.table('note').ids(), state.table('answers').ids()]).toEqual([['a'], []]);
  const left = ['run-1 2', 'run-1 liveSummary', 'run-2 2', 'run-2 liveSummary'];
  expect(state.table('run_event').ids()).toEqual(left);
});
