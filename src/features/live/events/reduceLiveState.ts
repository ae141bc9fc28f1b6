/*
 * Turns one event of a run into the next live state. The run id is handled first, so that content
 * of an earlier run is gone before the event is applied. Transcript events are then converted to
 * lines by `readLine` and merged by the helpers of the live content model, while summaries and
 * recording states go to merge functions of their own. The functions here keep no state between
 * calls.
 */
import {
  withFinished,
  withRevision,
  withSpeakers,
  withPartialLine,
  withSummary,
} from '#models/live/liveContent.ts';
import { segmentSpeakerFields } from '#models/live/segmentSpeakers.ts';
import {
  mergeLiveSummaryProgress,
  mergeNativeLiveSummaryProgress,
} from '#models/liveSummary/progress.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { RunAsrSegment, RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from './liveState.ts';
import { mergeRecordingState } from './recordingState.ts';

/**
 * Returns an empty state when a new run begins. Content without a run id is kept, because it belongs to the new run.
 */
function inRun(state: ConferenceLiveState, runId: string): ConferenceLiveState {
  // An event without a run id leaves the state as it is. With state `run`, an event of `next`
  // starts from the empty state, but a state whose run id is empty keeps its lines and only gains
  // the id.
  if (!runId || runId === state.runId) return state;
  return { ...(state.runId ? EMPTY_CONFERENCE_LIVE_STATE : state), runId };
}

/**
 * `unnamed` is the fallback for `id` alone. `segment_id` stays undefined without an id from the
 * service, so a made-up id is not mistaken for one that the service knows.
 */
const readLine = (
  { segmentId, text, startMs, durationMs, speaker, translations }: RunAsrSegment,
  { runId, sequence }: Pick<RunEvent, 'runId' | 'sequence'>,
  unnamed: string,
): LiveTranscriptSegment => ({
  id: segmentId || unnamed,
  segment_id: segmentId || undefined,
  text,
  start_ms: Number(startMs),
  duration_ms: Number(durationMs),
  event_sequence: Number(sequence),
  speaker: speaker?.displayName || speaker?.speakerId || undefined,
  speaker_subject: speaker && speakerSubjectName(speaker.subject),
  ...segmentSpeakerFields(speaker, runId),
  translations: translations.map(({ language, text }) => ({ language, text })),
});

/** Returns the state after an event. If the event changes nothing, returns the same object. */
export function reduceConferenceLiveState(
  before: ConferenceLiveState,
  message: Pick<RunEvent, 'runId' | 'sequence' | 'event'>,
): ConferenceLiveState {
  const { runId, sequence, event } = message;
  const state = inRun(before, runId);
  switch (event.case) {
    case 'recordingState': {
      // The merge returns the very object it was given when it refuses a snapshot, so comparing
      // identity is enough to keep the state object as well.
      const recording = mergeRecordingState(state.recording, event.value, runId);
      return recording === state.recording ? state : { ...state, recording };
    }
    case 'nativeLiveSummaryProgress':
      return {
        ...state,
        summary: mergeNativeLiveSummaryProgress(state.summary, event.value, runId),
      };
    case 'liveSummaryProgress':
      return { ...state, summary: mergeLiveSummaryProgress(state.summary, event.value) };
    case 'asrPartial': {
      // The prefix keeps the id apart from that of the finished line: segment `a` is `partial-a`
      // while spoken and `a` afterwards.
      const line = readLine(event.value, message, String(sequence));
      return withPartialLine(state, { ...line, id: `partial-${line.id}`, partial: true });
    }
    case 'asrFinal': {
      // The call of `withPartialLine` without a line clears the spoken line, since the finished
      // one replaces it.
      const line = readLine(event.value, message, `final-${sequence}`);
      return withPartialLine(withFinished(state, line));
    }
    case 'asrRevision': {
      // All segments of a correction share one sequence, so the index is needed to tell those
      // without an id apart, as in `revision-7-0` and `revision-7-1`.
      const { replaces, segments } = event.value;
      const lines = segments.map((segment, index) =>
        readLine(segment, message, `revision-${sequence}-${index}`),
      );
      return withRevision(state, replaces, lines);
    }
    case 'speakerMapUpdated':
      return withSpeakers(state, parseSpeakerMap(event.value));
    case 'liveSummary':
      return withSummary(state, event.value);
    default:
      // Returns `before`, not `state`, so an event that isn't handled here doesn't start a new run
      // either.
      return before;
  }
}
