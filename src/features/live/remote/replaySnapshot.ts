/*
 * Rebuilds the live state of a run by replaying its snapshot through the reducer that also handles
 * live events. A generator turns the parts of the snapshot into events, and `liveStateOf` folds
 * them, in that order, into an empty state for the run.
 */
import type { LoadedSnapshot } from '#models/live/runSnapshots.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from '../events/liveState.ts';
import { reduceConferenceLiveState } from '../events/reduceLiveState.ts';

/** Turns a snapshot into events that lead to the same state. */
function* eventsOf(snapshot: LoadedSnapshot): Generator<RunEvent['event']> {
  const { recordingState, speakerMap, liveSummary, nativeLiveSummaryProgress } = snapshot;
  if (recordingState) yield { case: 'recordingState', value: recordingState };
  // Yielded even if the other parts are absent. The event names the revision differently, so it is
  // copied to `speakerMapRevision`.
  yield {
    case: 'speakerMapUpdated',
    value: {
      ...speakerMap,
      $typeName: 'agent.summary.v1.RunSpeakerMapUpdate',
      speakerMapRevision: speakerMap.revision,
    },
  };
  for (const segment of snapshot.segments) {
    // A segment without a duration counts as 0 ms long.
    const { durationMs = 0n } = segment;
    const $typeName = 'agent.summary.v1.RunAsrSegment';
    yield { case: 'asrFinal', value: { ...segment, $typeName, durationMs } };
  }
  if (liveSummary) {
    const $typeName = 'agent.summary.v1.RealtimeLiveSummaryUpdate';
    yield { case: 'liveSummary', value: { ...liveSummary, $typeName, sessionId: '' } };
  }
  if (nativeLiveSummaryProgress)
    yield { case: 'nativeLiveSummaryProgress', value: nativeLiveSummaryProgress };
}

/** Returns the live state that a snapshot describes. Used for a run whose earlier events this page hasn't received. */
export function liveStateOf(snapshot: LoadedSnapshot): ConferenceLiveState {
  const { runId } = snapshot.run;
  // All replayed events share the snapshot's sequence number. They stand for one point in the run,
  // the same one from which `streamRunEvents` continues.
  const sequence = snapshot.eventSequence;
  let state: ConferenceLiveState = { ...EMPTY_CONFERENCE_LIVE_STATE, runId };
  for (const event of eventsOf(snapshot))
    state = reduceConferenceLiveState(state, { runId, sequence, event });
  return state;
}
