import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { Collection } from '../core/collection.ts';
import { EventLog } from '../core/eventLog.ts';
import type { State } from '../core/state.ts';

/** Returns the finished lines of the transcript in these events. */
export const linesIn = (events: RunEvent[]) =>
  events.flatMap(({ event }) =>
    event.case === 'asrFinal'
      ? create(TranscriptSegmentSchema, {
          ...event.value,
          $typeName: undefined,
          origin: TranscriptSegmentOrigin.GENERATED,
        })
      : [],
  );

/** Returns the line that was still being spoken at the last event, or undefined. */
export function lineBegunIn(events: RunEvent[]) {
  const speechCases = ['asrPartial', 'asrFinal'];
  const last = events.findLast(({ event }) => speechCases.includes(event.case!));
  return last?.event.case === 'asrPartial' ? last.event.value : undefined;
}

/** Events that contain a complete state. Each of them replaces the previous event of its kind. */
const stateEvents: RunEvent['event']['case'][] = [
  'asrPartial',
  'liveSummary',
  'recordingState',
  'speakerMapUpdated',
];

/** Whether the device has stopped recording. Its last sound may arrive much later. */
export const isStop = ({ event }: RunEvent) =>
  event.case === 'recordingState' && event.value.state === RecordingState.STOPPING;

/** Returns the key of an event. A later event with the same key replaces the earlier one, on the disk and in memory. */
function keyOf(message: RunEvent): string | number {
  const { event, sequence } = message;
  if (!stateEvents.includes(event.case) || isStop(message)) return Number(sequence);
  return event.case === 'recordingState'
    ? `recordingState ${event.value.audioSegment?.segmentId}`
    : event.case!;
}

const isEnd = ({ event }: RunEvent) => event.case?.startsWith('session') ?? false;

/**
 * Maximum number of event logs in memory. A long recording has thousands of events, so the logs of a whole day could
 * fill the memory.
 */
const mostLogs = 10;

/** Stores the events of runs that transcribe a recording, so that other devices can follow the recording. */
export class RunEvents {
  readonly #collection;
  readonly #logs = new Map<string, EventLog<RunEvent>>();

  constructor(state: State) {
    this.#collection = new Collection(state, 'run_event', RunEventSchema);
  }

  /** Returns the event log of a run. Its first event has the number 1. */
  of(runId: string) {
    const existingLog = this.#logs.get(runId);
    if (existingLog) return existingLog;
    this.#unloadEnded();
    const log = new EventLog<RunEvent>();
    this.#logs.set(runId, log);
    this.#load(runId);
    return log;
  }

  /** Removes logs of ended runs from memory. Later requests read these logs from the disk again. */
  #unloadEnded() {
    for (const [runId, { isEnded }] of this.#logs) {
      if (this.#logs.size < mostLogs) return;
      if (isEnded) this.#logs.delete(runId);
    }
  }

  /** Reads the events of a run from the disk again. */
  refresh(runId: string) {
    this.of(runId).clear();
    this.#load(runId);
  }

  /** Adds the stored events of a run to its log. */
  #load(runId: string) {
    const events = this.#collection.under(`${runId} `);
    for (const event of events.toSorted((one, other) => Number(one.sequence - other.sequence)))
      this.#addToLog(event);
  }

  add(uid: number, runId: string, event: MessageInitShape<typeof RunEventSchema>['event']) {
    const sequence = BigInt(this.of(runId).last + 1);
    const message = create(RunEventSchema, { runId, sequence, createdAt: timestampNow(), event });
    this.#addToLog(this.#collection.put(uid, `${runId} ${keyOf(message)}`, message));
    // The run has ended, so its unfinished line will not be continued.
    if (isEnd(message)) this.#collection.delete(uid, `${runId} asrPartial`);
  }

  /** Returns the last live summary. For a long recording, this is faster than reading the whole transcript. */
  summaryOf(uid: number, runId: string) {
    const { event } = this.#collection.find(uid, `${runId} liveSummary`) ?? {};
    return event?.case === 'liveSummary' ? event.value : undefined;
  }

  delete(runId: string) {
    this.#collection.deleteUnder(`${runId} `);
    this.#logs.delete(runId);
  }

  #addToLog(event: RunEvent) {
    const log = this.of(event.runId);
    log.add(event, Number(event.sequence), keyOf(event));
    if (isEnd(event)) log.end();
  }
}
