import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { mapActiveRecordingState } from '#schema/readers/recordingState.ts';
import { reduceConferenceLiveState } from '../events/reduceLiveState.ts';
import type { RunEnd } from '../events/recordingEvents.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { followMoment } from '#features/moments/processing/followMoment.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import type { KnownEvents, ObservedRecording } from './observedRecording.ts';
import { liveStateOf } from './replaySnapshot.ts';
import type { LoadedSnapshot } from '#models/live/runSnapshots.ts';
import { streamRunEvents } from './streamRunEvents.ts';

interface Observer {
  set: (change: Partial<ObservedRecording>) => void;
  get: () => ObservedRecording;
  signal: AbortSignal;
}

/** Returns the newer state of the recording. An event may repeat a state that the snapshot already contained. */
function newerRecording(
  known: ObservedRecording['recording'],
  snapshot: RealtimeRecordingSnapshot,
): ObservedRecording['recording'] {
  const next = mapActiveRecordingState(snapshot);
  if (!next) return known;
  const isOlder = next.id === known?.id && BigInt(next.revision) < BigInt(known.revision);
  return isOlder ? known : next;
}

async function readEnd(runId: string): Promise<RunEnd | undefined> {
  const { status } = await summaryRunsApi.getSummaryRun(runId);
  return status === 'completed' || status === 'failed' || status === 'cancelled'
    ? status
    : undefined;
}

/** Waits until the service has finished the moment of the recording. Returns the moment and its run. */
async function waitForObservedMoment(
  { moment, summary_run }: ActiveRecordingSession,
  status: RunEnd,
  signal: AbortSignal,
): Promise<ObservedRecording['completed']> {
  for await (const { detail, run, missing } of followMoment(moment.id, { signal }))
    if (missing !== 'summary') return { detail, run: run ?? { ...summary_run, status } };
  return undefined;
}

/**
 * Follows the recording of another device until its moment is finished. Begins with a snapshot of everything said so
 * far.
 */
export async function followSession(
  session: ActiveRecordingSession,
  known: KnownEvents,
  { set, get, signal }: Observer,
): Promise<void> {
  const { run_id: runId } = session.summary_run;
  const { receiveMap } = useSpeakerCorrectionStore.getState();

  function onSnapshot(snapshot: LoadedSnapshot): void {
    if (signal.aborted) return;
    const live = liveStateOf(snapshot);
    const { recordingState } = snapshot;
    known.sequence = snapshot.eventSequence;
    set({ live, ...(recordingState && { recording: mapActiveRecordingState(recordingState) }) });
    if (live.speakerMap) receiveMap(runId, live.speakerMap);
  }

  function onEvent(message: RunEvent): void {
    if (signal.aborted) return;
    const { event, sequence } = message;
    const { recording, live } = get();
    if (event.case === 'speakerMapUpdated') receiveMap(runId, parseSpeakerMap(event.value));
    known.sequence = sequence;
    set({
      failed: false,
      live: reduceConferenceLiveState(live, message),
      recording:
        event.case === 'recordingState' ? newerRecording(recording, event.value) : recording,
    });
  }

  if (!known.end) {
    const end = await streamRunEvents({
      runId,
      recordingId: session.recording?.id,
      afterSequence: known.sequence,
      onSnapshot,
      onEvent,
      onConnection: (failed) => !signal.aborted && set({ failed }),
      signal,
    });
    if (signal.aborted) return;
    // The run may have ended while there was no connection, so request its status.
    known.end = end === 'exhausted' ? await readEnd(runId) : end;
    if (signal.aborted) return;
    set({ finishing: known.end !== undefined, failed: !known.end });
    if (!known.end) return;
  }
  const completed = await waitForObservedMoment(session, known.end, signal);
  if (!completed || signal.aborted) return;
  useMomentStore.getState().acceptObservedMoment(completed.detail);
  set({ completed, failed: false });
}
