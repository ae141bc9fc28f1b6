import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  type RealtimeAsrSegmentInput,
  SendRealtimeEventRequestSchema,
} from '#schema/agent/summary/v1/run_inputs_pb.ts';
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { CreateRunRequestSchema } from '#schema/agent/summary/v1/run_requests_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { create } from '#schema/runtime.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { fileSummary } from './results.ts';
import { linesIn } from './runEvents.ts';
import { sumUp } from './sumUp.ts';

const unsupported = () =>
  new Refusal(501, 'SUMMARY_INPUT_UNSUPPORTED', 'The local service sums up texts and lines only');

/** Runs that sum up what a program gives them: a text at once, or line by line. */
export const runInputs: Family = ({ state, shelves, runEvents }) => {
  function addLine(uid: number, { runId }: Run, line: Partial<RealtimeAsrSegmentInput>) {
    const segmentId = line.segmentId || `segment-${state.nextId('segment')}`;
    const value = { ...line, $typeName: undefined, segmentId };
    runEvents.add(uid, runId, { case: 'asrFinal', value });
  }

  function finish(uid: number, { runId, title }: Run) {
    const lines = linesIn(runEvents.of(runId).events);
    const sections = sumUp(lines, [], DetailLevel.STANDARD);
    fileSummary(shelves, uid, runId, { title, language: '', sections });
    runEvents.add(uid, runId, { case: 'sessionCompleted', value: {} });
    return reply(RunSchema, shelves.runs.get(uid, runId));
  }

  function add(asked: Asked) {
    const { uid } = asked;
    const { input, title, startedAt, speakers } = read(CreateRunRequestSchema, asked);
    if (input.case !== 'text' && input.case !== 'realtime') throw unsupported();
    const id = state.nextId('summary_run');
    const runId = `run-input-${id}`;
    const now = timestampNow();
    const run = create(RunSchema, {
      runId,
      documentId: `document-input-${id}`,
      sessionId: input.case === 'realtime' ? input.value.sessionId : '',
      inputType: input.case,
      title,
      status: RunStatus.RUNNING,
      speakerMapRevision: 1n,
      startedAt: startedAt ?? now,
      createdAt: now,
      updatedAt: now,
    });
    shelves.runs.put(uid, runId, run);
    const map = create(RunSpeakerMapSchema, { revision: 1n, speakers });
    shelves.speakerMaps.put(uid, runId, map);
    if (input.case === 'realtime') return reply(RunSchema, run);
    const lines = input.value.text.split('\n').filter((text) => text.trim());
    for (const text of lines) addLine(uid, run, { text });
    return finish(uid, run);
  }

  /** A run that still takes lines. That of a recording listens by itself. */
  function getOpen({ uid, params }: Asked) {
    const run = shelves.runs.get(uid, params.run!);
    if (run.inputType && run.status === RunStatus.RUNNING) return run;
    throw new Refusal(409, 'SUMMARY_RUN_CLOSED', 'The run takes nothing more');
  }

  function takeEvent(asked: Asked) {
    const { event } = read(SendRealtimeEventRequestSchema, asked);
    const run = getOpen(asked);
    if (event.case !== 'final') throw unsupported();
    addLine(asked.uid, run, event.value);
    return reply(RunSchema, run);
  }

  function cancel(asked: Asked) {
    const run = { ...getOpen(asked), status: RunStatus.CANCELLED, finishedAt: timestampNow() };
    runEvents.add(asked.uid, run.runId, { case: 'sessionCancelled', value: {} });
    return reply(RunSchema, shelves.runs.put(asked.uid, run.runId, run));
  }

  return {
    calls: [
      ['POST', '/summary/runs', 'user', add],
      ['POST', '/summary/runs/{run}/events', 'user', takeEvent],
      [
        'POST',
        '/summary/runs/{run}:complete',
        'user',
        (asked) => finish(asked.uid, getOpen(asked)),
      ],
      ['POST', '/summary/runs/{run}:cancel', 'user', cancel],
    ],
  };
};
