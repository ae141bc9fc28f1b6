import { setTimeout as wait } from 'node:timers/promises';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunProgressSchema, RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import { EventLog } from '../core/eventLog.ts';
import type { Store } from '../store.ts';
import { changeMoment } from './changeMoment.ts';
import { transcribeMoment } from './transcribeMoment.ts';
import { markAsFailed, type SummaryRequest, writeSummary } from './writeSummary.ts';

const steps = [
  { stage: MomentProcessingStage.FETCHING_INPUT, percent: 5 },
  { stage: MomentProcessingStage.TRANSCRIBING, percent: 20 },
  { stage: MomentProcessingStage.SUMMARIZING, percent: 60 },
  { stage: MomentProcessingStage.FINALIZING, percent: 90 },
];
const stepMs = 400;
const retryMs = 1000;
/** After this many failed attempts, the moment is marked as failed, and the user can start again. */
const mostTries = 3;

/** Makes an attempt, and returns whether it has succeeded. Failures are only logged, because the caller tries again. */
const succeeds = (attempt: () => Promise<void>) =>
  attempt().then(
    () => true,
    (failure: unknown) => {
      console.error(failure);
      return false;
    },
  );

interface Progress {
  sequence: bigint;
  stage: MomentProcessingStage;
  percent: number;
  regenerating: boolean;
}

interface Job extends SummaryRequest {
  log: EventLog<Progress>;
}

/** Creates the transcripts and summaries of moments, step by step. */
export class Processor {
  /** Called for each moment when its summary is ready. */
  readonly whenDone: ((uid: number, id: bigint) => void)[] = [];
  /** Called for each moment when it is deleted. */
  readonly whenGone: ((uid: number, id: bigint) => void)[] = [];
  /** The latest job for each moment that is being processed. */
  readonly #jobs = new Map<bigint, Job>();

  constructor(private readonly store: Store) {
    // A restart interrupts all processing, so start it again.
    const interrupted = store.collections.moments.with({
      moment: { status: MomentStatus.PROCESSING },
    });
    for (const { uid, item } of interrupted) void this.#resume(uid, item.moment!.id);
  }

  /** Starts the processing again. On a full disk, repeats this until there is space. */
  async #resume(uid: number, id: bigint) {
    const begin = async () => void this.begin(uid, id);
    const isInterrupted = () => !this.#jobs.has(id) && this.#isProcessing(uid, id);
    while (isInterrupted() && !(await succeeds(begin))) await wait(retryMs);
  }

  #isProcessing(uid: number, id: bigint) {
    const detail = this.store.collections.moments.find(uid, id);
    return detail?.moment!.status === MomentStatus.PROCESSING;
  }

  /** Returns the progress of a moment, or undefined if it isn't being processed. */
  progressOf(id: bigint) {
    return this.#jobs.get(id)?.log;
  }

  /** Starts to process a moment. The default for the level of detail is that of the previous run. */
  begin(uid: number, id: bigint, chosenLevel?: DetailLevel, regenerating = false): Run {
    const { collections } = this.store;
    const { processingGeneration } = collections.moments.get(uid, id).moment!;
    const runId = runIdOf(id);
    const fields = { runId, documentId: documentIdOf(id), createdAt: timestampNow() };
    const first = create(RunSchema, fields);
    const before = collections.runs.find(uid, runId) ?? first;
    const levelBefore = DetailLevel[before.configName as keyof typeof DetailLevel];
    const level = chosenLevel || levelBefore || DetailLevel.STANDARD;
    collections.runs.put(uid, runId, {
      ...before,
      configName: DetailLevel[level],
      status: RunStatus.RUNNING,
      startedAt: timestampNow(),
      finishedAt: undefined,
      error: undefined,
    });
    changeMoment(collections, uid, id, {
      status: MomentStatus.PROCESSING,
      summaryRunId: runId,
      processingGeneration: processingGeneration + 1n,
      processingError: undefined,
    });
    const log = new EventLog<Progress>();
    this.#process({ uid, id, runId, level, regenerating, log }).catch(console.error);
    return collections.runs.get(uid, runId);
  }

  async #process(job: Job) {
    const { id, log } = job;
    this.#jobs.set(id, job);
    try {
      for (let tries = 1; this.#isCurrent(job); tries += 1) {
        if (await succeeds(() => this.#takeSteps(job))) break;
        if (tries >= mostTries && (await succeeds(() => this.#giveUp(job)))) break;
        await wait(retryMs);
      }
    } finally {
      if (this.#jobs.get(id) === job) this.#jobs.delete(id);
      log.end();
    }
  }

  /** Whether the job should continue. In the meantime, the moment may have been deleted or processed again. */
  #isCurrent(job: Job) {
    return this.#jobs.get(job.id) === job && this.#isProcessing(job.uid, job.id);
  }

  async #takeSteps(job: Job) {
    const { uid, id, runId, regenerating, log } = job;
    const { state, collections } = this.store;
    for (const { stage, percent } of steps) {
      const isTranscribing = stage === MomentProcessingStage.TRANSCRIBING;
      // Keep an existing transcript, because the user may have corrected it.
      if (isTranscribing && collections.transcripts.find(uid, id)) continue;
      const progress = create(RunProgressSchema, { stage: Number(stage), percent });
      collections.runs.put(uid, runId, { ...collections.runs.get(uid, runId), progress });
      const sequence = BigInt(state.nextId('moment_event'));
      log.add({ sequence, stage, percent, regenerating });
      await wait(stepMs);
      if (stage === MomentProcessingStage.FINALIZING) await this.store.processingHeld;
      if (!this.#isCurrent(job)) return;
      if (isTranscribing) state.transact(() => transcribeMoment(this.store, uid, id));
    }
    state.transact(() => writeSummary(this.store, job));
    if (collections.moments.find(uid, id)?.moment!.status === MomentStatus.DONE)
      for (const listener of this.whenDone) listener(uid, id);
  }

  async #giveUp(job: Job) {
    if (this.#isCurrent(job)) markAsFailed(this.store, job, 'repeated');
  }
}
