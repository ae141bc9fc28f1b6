/*
 * Turns text sent by a program into a summarised run. A text request creates the run, records each
 * non-blank line as an event and finishes at once. A realtime request only creates the run, and
 * later requests add lines until one of them completes or cancels it. The lines are kept in the
 * event log of the run, and the summary is built from that log. The run must be stored first,
 * because the ending and the later requests look it up.
 */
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
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { saveSummary } from './results.ts';
import { linesIn } from './runEvents.ts';
import { summarize } from './summarize.ts';

const unsupported = () =>
  new HttpError(
    501,
    'SUMMARY_INPUT_UNSUPPORTED',
    'The local service can only summarise texts and lines',
  );

/** Handles requests to summarise text that a program sends, either as a whole or line by line. */
export const runInputs: Controller = ({ state, collections, runEvents }) => {
  function addLine(uid: number, { runId }: Run, line: Partial<RealtimeAsrSegmentInput>) {
    // An empty id is replaced as well as a missing one, which `??` would not do.
    const segmentId = line.segmentId || `segment-${state.nextId('segment')}`;
    // The line may be a message of the request's type. Clearing `$typeName` makes the copy plain
    // initial values for the event.
    const value = { ...line, $typeName: undefined, segmentId };
    runEvents.add(uid, runId, { case: 'asrFinal', value });
  }

  // Summarises the finished lines in the log and ends the run. `summarize` has no own limit for
  // STANDARD, so it picks at most four lines of each kind.
  function finish(uid: number, { runId, title }: Run) {
    const lines = linesIn(runEvents.of(runId).events);
    const sections = summarize(lines, [], DetailLevel.STANDARD);
    saveSummary(collections, uid, runId, { title, language: '', sections });
    runEvents.add(uid, runId, { case: 'sessionCompleted', value: {} });
    // The run is read again, because the copy that was passed in dates from before the summary was
    // saved.
    return reply(RunSchema, collections.runs.get(uid, runId));
  }

  function add(call: ApiRequest) {
    const { uid } = call;
    const { input, title, startedAt, speakers } = read(CreateRunRequestSchema, call);
    // This comes before an id is drawn or anything is stored, so a refused request leaves no run
    // behind.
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
    collections.runs.put(uid, runId, run);
    const map = create(RunSpeakerMapSchema, { revision: 1n, speakers });
    collections.speakerMaps.put(uid, runId, map);
    if (input.case === 'realtime') return reply(RunSchema, run);
    // Only blank lines are dropped, so "Hi\n\nBye" gives two events.
    const lines = input.value.text.split('\n').filter((text) => text.trim());
    for (const text of lines) addLine(uid, run, { text });
    return finish(uid, run);
  }

  /** Returns a run that still accepts lines. Runs of recordings don't, because their lines come from the sound. */
  function getOpen({ uid, params }: ApiRequest) {
    const run = collections.runs.get(uid, params.run!);
    if (run.inputType && run.status === RunStatus.RUNNING) return run;
    throw new HttpError(409, 'SUMMARY_RUN_CLOSED', 'The run no longer accepts input');
  }

  // A closed run gives 409 before the kind of event is checked, so a partial line sent to it does
  // not give 501.
  function takeEvent(call: ApiRequest) {
    const { event } = read(SendRealtimeEventRequestSchema, call);
    const run = getOpen(call);
    if (event.case !== 'final') throw unsupported();
    addLine(call.uid, run, event.value);
    return reply(RunSchema, run);
  }

  // Ends the run without a summary. The stored status makes `getOpen` refuse later lines,
  // completions and cancellations.
  function cancel(call: ApiRequest) {
    const run = { ...getOpen(call), status: RunStatus.CANCELLED, finishedAt: timestampNow() };
    runEvents.add(call.uid, run.runId, { case: 'sessionCancelled', value: {} });
    return reply(RunSchema, collections.runs.put(call.uid, run.runId, run));
  }

  return {
    calls: [
      ['POST', '/summary/runs', 'user', add],
      ['POST', '/summary/runs/{run}/events', 'user', takeEvent],
      ['POST', '/summary/runs/{run}:complete', 'user', (call) => finish(call.uid, getOpen(call))],
      ['POST', '/summary/runs/{run}:cancel', 'user', cancel],
    ],
  };
};
