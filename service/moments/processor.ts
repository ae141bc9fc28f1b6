import { titleFromSummary } from '#models/moments/madeTitles.ts';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { RunProgressSchema, RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import type { Store } from '../store.ts';
import { EventLog } from '../core/eventLog.ts';
import { askForReview, completed, isEditedSince, saveSummary } from '../summary/results.ts';
import { firstWords, summarize } from '../summary/summarize.ts';
import { isPlayable, isRecording, recordingsAmong } from '../upload/recording.ts';
import { changeMoment } from './changeMoment.ts';
import { transcribeMoment } from './transcribeMoment.ts';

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

/** Why a moment has no summary. */
const failures = {
  repeated: { code: 'MOMENT_PROCESSING_FAILED', retry: { retryable: true } },
  unreadable: { code: 'MOMENT_RECORDING_UNREADABLE', message: 'The file cannot be played' },
  silent: { code: 'MOMENT_TRANSCRIPTION_EMPTY', message: 'The recording holds no speech' },
} satisfies Record<string, MessageInitShape<typeof ErrorDetailSchema>>;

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

/** Processing of one moment, up to its summary. */
interface Work {
  uid: number;
  id: bigint;
  runId: string;
  level: DetailLevel;
  /** Whether the user has requested a new summary, which may then replace an edited one. */
  regenerating: boolean;
  log: EventLog<Progress>;
}

/** Creates the transcripts and summaries of moments, step by step. */
export class Processor {
  /** Called for each moment when its summary is ready. */
  readonly whenDone: ((uid: number, id: bigint) => void)[] = [];
  /** Called for each moment when it is deleted. */
  readonly whenGone: ((uid: number, id: bigint) => void)[] = [];
  readonly #underWay = new Map<bigint, Work>();

  constructor(private readonly store: Store) {
    // A restart interrupts all processing, so start it again.
    const underWay = store.collections.moments.with({
      moment: { status: MomentStatus.PROCESSING },
    });
    for (const { uid, item } of underWay) void this.#beginAnew(uid, item.moment!.id);
  }

  /** Starts the processing again. On a full disk, repeats this until there is space. */
  async #beginAnew(uid: number, id: bigint) {
    const begin = async () => void this.begin(uid, id);
    const isWanted = () => !this.#underWay.has(id) && this.#isUnfinished(uid, id);
    while (isWanted() && !(await succeeds(begin))) await wait(retryMs);
  }

  #isUnfinished(uid: number, id: bigint) {
    const detail = this.store.collections.moments.find(uid, id);
    return detail?.moment!.status === MomentStatus.PROCESSING;
  }

  /** Returns the progress of a moment, or undefined if it isn't being processed. */
  progressOf(id: bigint) {
    return this.#underWay.get(id)?.log;
  }

  /** Starts to process a moment. The default for the level of detail is that of the previous run. */
  begin(uid: number, id: bigint, chosenLevel?: DetailLevel, regenerating = false): Run {
    const { collections } = this.store;
    const { summaryRunId, processingGeneration } = collections.moments.get(uid, id).moment!;
    const runId = summaryRunId || `run-${id}`;
    const fields = { runId, documentId: `document-${id}`, createdAt: timestampNow() };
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

  async #process(work: Work) {
    const { id, log } = work;
    this.#underWay.set(id, work);
    try {
      for (let tries = 1; this.#isWanted(work); tries += 1) {
        if (await succeeds(() => this.#takeSteps(work))) break;
        if (tries >= mostTries && (await succeeds(() => this.#giveUp(work)))) break;
        await wait(retryMs);
      }
    } finally {
      if (this.#underWay.get(id) === work) this.#underWay.delete(id);
      log.end();
    }
  }

  /** Whether the work should continue. In the meantime, the moment may have been deleted or processed again. */
  #isWanted(work: Work) {
    return this.#underWay.get(work.id) === work && this.#isUnfinished(work.uid, work.id);
  }

  async #takeSteps(work: Work) {
    const { uid, id, runId, regenerating, log } = work;
    const { state, collections } = this.store;
    for (const { stage, percent } of steps) {
      const progress = create(RunProgressSchema, { stage: Number(stage), percent });
      collections.runs.put(uid, runId, { ...collections.runs.get(uid, runId), progress });
      const sequence = BigInt(state.nextId('moment_event'));
      log.add({ sequence, stage, percent, regenerating });
      await wait(stepMs);
      if (stage === MomentProcessingStage.FINALIZING) await this.store.processingHeld;
      if (!this.#isWanted(work)) return;
      if (stage === MomentProcessingStage.TRANSCRIBING)
        state.transact(() => transcribeMoment(this.store, uid, id));
    }
    state.transact(() => this.#finish(work));
    if (collections.moments.find(uid, id)?.moment!.status === MomentStatus.DONE)
      for (const tell of this.whenDone) tell(uid, id);
  }

  async #giveUp(work: Work) {
    if (this.#isWanted(work)) this.#fail(work, 'repeated');
  }

  /** Writes the summary, or notes why there is none. */
  #finish(work: Work) {
    const { uid, id, runId, level, regenerating } = work;
    const { collections } = this.store;
    const run = collections.runs.get(uid, runId);
    const before = collections.documents.find(uid, run.documentId);
    // The user was not asked whether the edited summary may be replaced, so keep it.
    if (before && !regenerating && isEditedSince(before, run.startedAt!)) {
      askForReview(collections, uid, completed(run));
      changeMoment(collections, uid, id, { status: MomentStatus.DONE });
      return;
    }
    const transcript = collections.transcripts.find(uid, id);
    const segments = transcript?.segments ?? [];
    const files = this.#filesOf(uid, id);
    if (segments.length === 0 && files.length === 0) {
      const { sources } = collections.moments.get(uid, id);
      const isReadable = recordingsAmong(collections, uid, sources).every(isPlayable);
      this.#fail(work, isReadable ? 'silent' : 'unreadable');
      return;
    }
    const summary = firstWords(segments) || files.join(', ');
    const title = nameOfMoment(
      collections.moments.get(uid, id).moment!.title,
      titleFromSummary(summary),
    );
    const language = transcript?.languages[0] ?? '';
    const sections = summarize(segments, files, level);
    saveSummary(collections, uid, runId, { title, language, sections });
    changeMoment(collections, uid, id, { title, status: MomentStatus.DONE, summary });
  }

  /** Returns the names of the sources that the service can't read: pictures, documents and links. */
  #filesOf(uid: number, id: bigint) {
    const { assets, moments } = this.store.collections;
    return moments.get(uid, id).sources.flatMap(({ type, assetId, uri }) => {
      const file = assets.find(uid, assetId);
      return type === SourceType.TEXT || (file && isRecording(file)) ? [] : (file?.filename ?? uri);
    });
  }

  #fail({ uid, id, runId }: Work, why: keyof typeof failures) {
    const { collections } = this.store;
    const error = create(ErrorDetailSchema, failures[why]);
    collections.runs.put(uid, runId, {
      ...collections.runs.get(uid, runId),
      status: RunStatus.FAILED,
      error,
      progress: undefined,
      finishedAt: timestampNow(),
    });
    changeMoment(collections, uid, id, { status: MomentStatus.FAILED, processingError: error });
  }
}
