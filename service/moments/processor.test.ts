/*
 * Tests `Processor` on a real `State` in a temporary folder, with real waits between steps and
 * attempts. Each test calls `open` for its own note, starts the processing with `begin`, and waits
 * with `untilEnded` before it reads what was stored. Failures are injected through `fail`, either
 * as a listener or in place of a collection's method.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { expect, onTestFinished, test, vi } from 'vitest';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentSourceMessageSchema, MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import { create } from '#schema/runtime.ts';
import { openCollections } from '../collections.ts';
import { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import { saveSummary } from '../summary/results.ts';
import { createMoment } from './createMoment.ts';
import { Processor } from './processor.ts';

/** Creates a note and a processor. */
function open() {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-processor-'));
  const state = new State(folder);
  // The state is closed first, because its files are in the folder that is then deleted.
  onTestFinished(() => {
    state.close();
    rmSync(folder, { recursive: true });
  });
  vi.spyOn(console, 'error').mockReturnValue();
  // `processingHeld` is undefined here, so the processor doesn't pause at FINALIZING.
  const store = { state, collections: openCollections(state) } as Store;
  const processor = new Processor(store);
  const note = create(MomentSourceMessageSchema, {
    type: SourceType.TEXT,
    text: 'The tide turns.',
  });
  const { id } = createMoment(store, 1, {}, [note]);
  return {
    store,
    processor,
    begin: () => processor.begin(1, id),
    // `begin` registers its job before it returns, so this can't end too early. The job disappears
    // after success, after giving up, or when the moment no longer needs it.
    untilEnded: () => expect.poll(() => processor.progressOf(id)).toBeUndefined(),
    read: () => store.collections.moments.get(1, id).moment!,
  };
}

const fail = vi.fn((): never => {
  throw new Error('No space left');
});

test('writes a summary only once, even if something fails before or after it', async () => {
  const { store, processor, begin, untilEnded, read } = open();
  processor.whenDone.push(fail);
  // The job has already begun when the transaction fails, so this also checks that a leftover job
  // doesn't write a second summary.
  expect(() => store.state.transact(() => [begin(), fail()])).toThrow('No space left');
  // Forgets the call inside the transaction, so that the count below covers only the listener.
  fail.mockClear();
  begin();
  await untilEnded();
  expect(read().status).toBe(MomentStatus.DONE);
  // The listener throws after the summary is saved, so the attempt counts as failed. A second
  // later the moment is DONE and no longer PROCESSING, which ends the loop without another
  // attempt.
  expect(fail).toHaveBeenCalledTimes(1);
});

test('marks a note as failed after several attempts, and lets the user start again', async () => {
  const { store, begin, untilEnded, read } = open();
  // Each attempt fails when it looks for a transcript, after the first step. Three attempts of 400
  // ms with two pauses of 1000 ms take about 3.2 seconds.
  const broken = vi.spyOn(store.collections.transcripts, 'find').mockImplementation(fail);
  begin();
  await untilEnded();
  expect(read()).toMatchObject({
    status: MomentStatus.FAILED,
    processingError: { retry: { retryable: true } },
  });
  broken.mockRestore();
  begin();
  await untilEnded();
  expect(read().status).toBe(MomentStatus.DONE);
});

test('transcribes a note only once, and keeps the corrected transcript', async () => {
  const { store, processor, begin, untilEnded } = open();
  begin();
  await untilEnded();
  const { id } = store.collections.moments.of(1)[0]!.moment!;
  const corrected = { ...store.collections.transcripts.get(1, id), revision: 2n };
  store.collections.transcripts.put(1, id, corrected);
  begin();
  // Taken while the job runs, because `progressOf` returns undefined once it has ended.
  const progress = processor.progressOf(id)!;
  await untilEnded();
  const { FETCHING_INPUT, SUMMARIZING, FINALIZING } = MomentProcessingStage;
  // TRANSCRIBING is absent, because that step is skipped without an event if there is a
  // transcript.
  expect(progress.events.map(({ stage }) => stage)).toEqual([
    FETCHING_INPUT,
    SUMMARIZING,
    FINALIZING,
  ]);
  expect(store.collections.transcripts.get(1, id).revision).toBe(2n);
});

test('deletes the translations of an older summary when a new one is written', async () => {
  const { store, begin, untilEnded } = open();
  const { runId, documentId } = begin();
  await untilEnded();
  const [old, translated] = ['en', 'fr'].map((language) => ({ title: '', language, sections: [] }));
  saveSummary(store.collections, 1, runId, old!, undefined, [translated!]);
  begin();
  await untilEnded();
  // The new summary has the same document id as the first, so only the translation disappears.
  expect(store.collections.documents.of(1).map((each) => each.documentId)).toEqual([documentId]);
});

test('keeps a summary that was edited while a new one was being written, unless the user has requested the new one', async () => {
  const { store, processor, begin, untilEnded } = open();
  const { documents } = store.collections;
  const { documentId, runId } = begin();
  await untilEnded();
  const momentId = store.collections.moments.of(1)[0]!.moment!.id;
  const edit = () => {
    // One second ahead, so that the edit is later than the start of the run even within the same
    // millisecond.
    const updatedAt = timestampFromMs(Date.now() + 1000);
    documents.put(1, documentId, { ...documents.get(1, documentId), title: 'Mine', updatedAt });
  };
  begin();
  edit();
  await untilEnded();
  // The edited summary is marked, because it may lack something.
  const templates = [{ needsReview: true }];
  expect(documents.get(1, documentId)).toMatchObject({ title: 'Mine', templates });
  expect(store.collections.runs.get(1, runId).status).toBe(RunStatus.COMPLETED);

  // Called directly, because the helper `begin` can't pass `regenerating`. The same edit during
  // the run is now overwritten.
  processor.begin(1, momentId, undefined, true);
  edit();
  await untilEnded();
  expect(documents.get(1, documentId).title).not.toBe('Mine');
});
