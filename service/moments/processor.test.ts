import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentSourceMessageSchema, MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { create } from '#schema/runtime.ts';
import { openCollections } from '../collections.ts';
import { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import { createMoment } from './createMoment.ts';
import { Processor } from './processor.ts';

test('what fails before or after a summary does not have it written twice', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-processor-'));
  const state = new State(folder);
  onTestFinished(() => {
    state.close();
    rmSync(folder, { recursive: true });
  });
  vi.spyOn(console, 'error').mockReturnValue();
  const store = { state, collections: openCollections(state) } as Store;
  const processor = new Processor(store);
  const fail = vi.fn(() => {
    throw new Error('No space left');
  });
  processor.whenDone.push(fail);
  const note = create(MomentSourceMessageSchema, {
    type: SourceType.TEXT,
    text: 'The tide turns.',
  });
  const { id } = createMoment(store, 1, {}, [note]);
  const begin = () => processor.begin(1, id);
  expect(() => state.together(() => [begin(), fail()])).toThrow('No space left');
  fail.mockClear();
  begin();
  await expect.poll(() => processor.progressOf(id), { timeout: 9000 }).toBeUndefined();
  expect(store.collections.moments.get(1, id).moment!.status).toBe(MomentStatus.DONE);
  expect(fail).toHaveBeenCalledTimes(1);
});
