/*
 * Writes a finished conversation of any length straight into the service's storage: a run, its
 * transcript, its summary and the moment itself. One id, taken from the stored counter, yields the
 * run's name, and that name ties the four records together. Statements in the summary refer to
 * lines of the transcript, so the segments are built first.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  MomentDetailMessageSchema,
  MomentStatus,
  MomentType,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import { State } from '../service/ground/state.ts';
import { openShelves } from '../service/shelves.ts';
import { accountsOf } from '../service/signin/accounts.ts';
import { fileSummary, fileTranscript } from '../service/summary/results.ts';
import { section, sourceOf } from '../service/summary/section.ts';

const sentence = 'Everybody agreed to look at the numbers again before the next meeting.';
const lineSeconds = 4;

/**
 * `lines` must be at least 1 as soon as there are items, because each statement needs a line as
 * its source.
 */
interface About {
  title: string;
  lines: number;
  /** Of the summary. */
  items: number;
}

/** Gives the sample account a moment, while no service runs in the folder. */
export function fileMoment(folder: string, { title, lines, items }: About): void {
  const state = new State(folder);
  const shelves = openShelves(state);
  // Takes the first account, so the folder must already contain one.
  const { id: uid } = accountsOf(state).all()[0]!;
  const id = BigInt(state.nextId('moment'));
  const at = timestampNow();
  const runId = `run-${id}`;
  const segments = Array.from({ length: lines }, (_, line) =>
    create(TranscriptSegmentSchema, {
      segmentId: `${runId}-${line}`,
      text: `${sentence} ${line}`,
      startMs: BigInt(line * lineSeconds * 1000),
      durationMs: BigInt(lineSeconds * 1000),
      speaker: { speakerId: `${line % 4}`, displayName: `Person ${line % 4}` },
    }),
  );
  // The remainder makes the sources start over when there are more statements than lines.
  const statements = Array.from({ length: items }, (_, item) => ({
    title: `Statement ${item}`,
    content: sentence,
    sources: [sourceOf(segments[item % lines]!)],
  }));
  // Splits the statements among the four sections. With 40 items, `part(2)` holds statements 20 to
  // 29. A number that isn't divisible by 4 loses nothing, because `slice` cuts off fractions: 10
  // items give 2, 3, 2 and 3.
  const quarter = items / 4;
  const part = (index: number) => statements.slice(index * quarter, (index + 1) * quarter);

  shelves.runs.put(uid, runId, create(RunSchema, { runId, documentId: `document-${id}` }));
  fileTranscript(shelves, uid, id, runId, segments);
  fileSummary(shelves, uid, runId, {
    title,
    language: 'en',
    sections: [
      section('Topics', 'topicsTemplate', {
        topics: part(0).map(({ content, ...topic }) => ({ ...topic, summary: content })),
      }),
      section('Decisions', 'decisionsTemplate', { decisions: part(1) }),
      section('Tasks', 'todoTemplate', {
        tasks: part(2).map((task) => ({ ...task, taskId: task.title })),
      }),
      section('Notes', 'fullContentTemplate', {
        sections: [
          {
            title: 'Notes',
            items: part(3).map(({ content: text, sources }) => ({ text, sources })),
          },
        ],
      }),
    ],
  });
  // The duration matches the end of the last line, for example 2,400 seconds for 600 lines.
  const moment = {
    id,
    title,
    type: MomentType.CONVERSATION,
    status: MomentStatus.DONE,
    durationSec: lines * lineSeconds,
    occurredAt: at,
    createdAt: at,
    updatedAt: at,
    summaryRunId: runId,
    transcriptRevision: 1n,
    processingGeneration: 1n,
  };
  shelves.moments.put(uid, id, create(MomentDetailMessageSchema, { moment }));
  state.close();
}
