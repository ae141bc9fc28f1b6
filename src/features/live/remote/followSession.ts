import { useMomentStore } from '#features/moments/momentStore.ts';
import { followMoment } from '#features/moments/processing/followMoment.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { LoadedSnapshot } from '#models/live/runSnapshots.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { mapActiveRecordingState } from '#schema/readers/recordingState.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { RunEnd } from '../events/recordingEvents.ts';
import { reduceConferenceLiveState } from '../events/reduceLiveState.ts';
import type { ObservedRecording } from './observedRecording.ts';
import { liveStateOf } from './replaySnapshot.ts';
import { streamRunEvents } from './streamRunEvents.ts';

interface Observer {
  /** Does nothing once the signal has been aborted. */
  set: (change: Partial<ObservedRecording>) => void;
  get: () => ObservedRecording;
  signal: AbortSignal;
}

/** Returns the newer state of the recording. An event may repeat a state that the snapshot already contained. */
function newerRecording(
  current: ObservedRecording['recording'],
  snapshot: RealtimeRecordingSnapshot,
): ObservedRecording['recording'] {
  const next = mapActiveRecordingState(snapshot);
  if (!next) return current;
  const isOlder = next.id === current?.id && BigInt(next.revision) < BigInt(current.revision);
  return isOlder ? current : next;
}

async function readEnd(runId: string): Promise<RunEnd | undefined> {
  const { status } = await summaryRunsApi.getSummaryRun(runId);
  return status === 'completed' || status === 'failed' || status === 'cancelled'
    ? status
    : undefined;
}

/** Follows what is said until the run ends. Returns how it has ended, or undefined if that isn't known. */
async function followRun(
  { summary_run, recording }: ActiveRecordingSession,
  { set, get, signal }: Observer,
): Promise<RunEnd | undefined> {
  const { run_id: runId } = summary_run;
  const { receiveMap } = useSpeakerCorrectionStore.getState();

  function onSnapshot(snapshot: LoadedSnapshot): void {
    const live = liveStateOf(snapshot);
    const { recordingState, eventSequence: sequence } = snapshot;
    const state = recordingState && { recording: mapActiveRecordingState(recordingState) };
    set({ live, sequence, ...state });
    if (live.speakerMap) receiveMap(runId, live.speakerMap);
  }

  function onEvent(message: RunEvent): void {
    const { event, sequence } = message;
    const current = get();
    if (event.case === 'speakerMapUpdated') receiveMap(runId, parseSpeakerMap(event.value));
    set({
      sequence,
      failed: false,
      live: reduceConferenceLiveState(current.live, message),
      recording:
        event.case === 'recordingState'
          ? newerRecording(current.recording, event.value)
          : current.recording,
    });
  }

  const ended = await streamRunEvents({
    runId,
    recordingId: recording?.id,
    afterSequence: get().sequence,
    onSnapshot,
    onEvent,
    onConnection: (failed) => set({ failed }),
    signal,
  });
  // The run may have ended while there was no connection, so request its status.
  const end = ended === 'exhausted' ? await readEnd(runId) : ended;
  if (signal.aborted) return undefined;
  set({ end, failed: !end });
  return end;
}

/** Waits until the moment of an ended run is finished. */
async function followSummary(
  { moment, summary_run }: ActiveRecordingSession,
  end: RunEnd,
  { set, signal }: Observer,
): Promise<void> {
  for await (const { detail, run, missing } of followMoment(moment.id, { signal })) {
    if (missing === 'summary') continue;
    useMomentStore.getState().acceptObservedMoment(detail);
    return set({
      completed: { detail, run: run ?? { ...summary_run, status: end } },
      failed: false,
    });
  }
}

/**
 * Follows the recording of another device until its moment is finished. Begins with a snapshot of everything said so
 * far.
 */
export async function followSession(
  session: ActiveRecordingSession,
  observer: Observer,
): Promise<void> {
  // After an interruption, the run may already have ended.
  const end = observer.get().end ?? (await followRun(session, observer));
  if (end) await followSummary(session, end, observer);
}
