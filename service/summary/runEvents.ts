import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { EventLog } from '../core/eventLog.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';

/** The lines that were written down in these events. */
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

/** The line that was still spoken at the last of these events. */
export function lineBegunIn(events: RunEvent[]) {
  const heard = ['asrPartial', 'asrFinal'];
  const last = events.findLast(({ event }) => heard.includes(event.case!));
  return last?.event.case === 'asrPartial' ? last.event.value : undefined;
}

/** What is said anew each time as it stands: only the last of them is kept. */
const standings: RunEvent['event']['case'][] = [
  'asrPartial',
  'liveSummary',
  'recordingState',
  'speakerMapUpdated',
];

/** The device records no more, though its last sound may come much later. */
export const isStop = ({ event }: RunEvent) =>
  event.case === 'recordingState' && event.value.state === RecordingState.STOPPING;

/**
 * By what an event is kept: its number, or what it says anew. When a recording was stopped is known for good, and where
 * each stretch of its sound began and ended.
 */
function subjectOf(message: RunEvent): string | number {
  const { event, sequence } = message;
  if (!standings.includes(event.case) || isStop(message)) return Number(sequence);
  return event.case === 'recordingState'
    ? `recordingState ${event.value.audioSegment?.segmentId}`
    : event.case!;
}

const isEnd = ({ event }: RunEvent) => event.case?.startsWith('session') ?? false;

/** A long recording holds thousands of events: in memory, those of a day would fill it. */
const keptLogs = 10;

/** What happens in the runs that listen to a recording, for whoever follows it from elsewhere. */
export class RunEvents {
  readonly #collection;
  readonly #logs = new Map<string, EventLog<RunEvent>>();

  constructor(state: State) {
    this.#collection = new Collection(state, 'run_event', RunEventSchema);
  }

  /** The events of the run, of which the first has the sequence 1. */
  of(runId: string) {
    const known = this.#logs.get(runId);
    if (known) return known;
    this.#forgetEnded();
    const log = new EventLog<RunEvent>();
    this.#logs.set(runId, log);
    this.#read(runId);
    return log;
  }

  /** Whoever still follows one has it, and all others find it on the disk. */
  #forgetEnded() {
    for (const [runId, { isEnded }] of this.#logs) {
      if (this.#logs.size < keptLogs) return;
      if (isEnded) this.#logs.delete(runId);
    }
  }

  /** Looks at the disk again. */
  refresh(runId: string) {
    this.of(runId).clear();
    this.#read(runId);
  }

  #read(runId: string) {
    const events = this.#collection.under(`${runId} `);
    for (const event of events.toSorted((one, other) => Number(one.sequence - other.sequence)))
      this.#note(event);
  }

  add(uid: number, runId: string, event: MessageInitShape<typeof RunEventSchema>['event']) {
    const sequence = BigInt(this.of(runId).last + 1);
    const message = create(RunEventSchema, { runId, sequence, createdAt: timestampNow(), event });
    this.#note(this.#collection.put(uid, `${runId} ${subjectOf(message)}`, message));
    // Nobody goes on with the line that was still spoken.
    if (isEnd(message)) this.#collection.delete(uid, `${runId} asrPartial`);
  }

  /** The live summary as it was told last. Of a long recording, that is quicker to read than all that was said. */
  summaryOf(uid: number, runId: string) {
    const { event } = this.#collection.find(uid, `${runId} liveSummary`) ?? {};
    return event?.case === 'liveSummary' ? event.value : undefined;
  }

  delete(runId: string) {
    this.#collection.deleteUnder(`${runId} `);
    this.#logs.delete(runId);
  }

  #note(event: RunEvent) {
    const log = this.of(event.runId);
    log.add(event, Number(event.sequence), subjectOf(event));
    if (isEnd(event)) log.end();
  }
}
