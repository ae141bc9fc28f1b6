import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { State } from '../core/state.ts';
import { addAccount, findAccount } from './accounts.ts';

test('finds an account by its phone number, but prefers one with the same spelling', () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-accounts-'));
  const state = new State(folder);
  onTestFinished(() => {
    state.close();
    rmSync(folder, { recursive: true });
  });
  const find = (phone: string) => findAccount(state, 'phone', phone)?.id;
  const withMarks = '\u202d13800138000\u202c';
  const first = addAccount(state, 'phone', withMarks).id;
  expect([find('13800138000'), find('13800138001'), find('')]).toEqual([
    first,
    undefined,
    undefined,
  ]);
  const second = addAccount(state, 'phone', '13800138000').id;
  expect([find('13800138000'), find(withMarks)]).toEqual([second, first]);
});
