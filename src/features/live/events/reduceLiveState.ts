import type {
  RunAsrRevision,
  RunAsrSegment,
  RunEvent,
  RunSpeakerMapUpdate,
} from '#schema/agent/summary/v1/run_events_pb.ts';
import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import {
  projectSegmentSpeaker,
  projectSegmentSpeakers,
  segmentSpeakerFields,
} from '#features/realtime/events/segmentSpeakers.ts';
import { applyLiveSummaryUpdate } from '#records/liveSummary/applyUpdate.ts';
import { parseLiveSummaryUpdate } from '#records/liveSummary/messages.ts';
import {
  mergeLiveSummaryProgress,
  mergeNativeLiveSummaryProgress,
} from '#records/liveSummary/progress.ts';
import { dropLiveSummarySegments } from '#records/liveSummary/segments.ts';
import { rewriteLiveSummarySpeakers } from '#records/liveSummary/speakers.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import {
  appendFinalTranscriptSegment,
  applyTranscriptRevision,
} from '#features/realtime/events/transcriptLines.ts';
import { parseSpeakerMap } from '#records/speakers/map/speakerMap.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from './liveState.ts';
import { mergeRecordingState } from './recordingState.ts';

type Event = Pick<RunEvent, 'runId' | 'sequence'>;

/** Another run begins anew; what came before its name was known belongs to it. */
function inRun(state: ConferenceLiveState, runId: string): ConferenceLiveState {
  if (!runId || runId === state.runId) return state;
  return { ...(state.runId ? EMPTY_CONFERENCE_LIVE_STATE : state), runId };
}

const readLine = (
  { segmentId, text, startMs, durationMs, speaker, translations }: RunAsrSegment,
  id: string,
  { runId, sequence }: Event,
): LiveTranscriptSegment => ({
  id,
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

function readSpokenLine(
  state: ConferenceLiveState,
  segment: RunAsrSegment,
  id: string,
  event: Event,
): LiveTranscriptSegment {
  const line = readLine(segment, id, event);
  return state.speakerMap ? projectSegmentSpeaker(line, state.speakerMap, event.runId) : line;
}

function takeRevision(
  state: ConferenceLiveState,
  { replaces, segments: revised }: RunAsrRevision,
  event: Event,
): ConferenceLiveState {
  const newLines = revised.map((segment, index) =>
    readSpokenLine(
      state,
      segment,
      segment.segmentId || `revision-${event.sequence}-${index}`,
      event,
    ),
  );
  const segments = applyTranscriptRevision(state.segments, replaces, newLines);
  if (segments === state.segments) return state;
  return {
    ...state,
    segments,
    summary: dropLiveSummarySegments(state.summary, replaces, segments),
  };
}

function takeSpeakerMap(
  state: ConferenceLiveState,
  update: RunSpeakerMapUpdate,
  { runId }: Event,
): ConferenceLiveState {
  const speakerMap = parseSpeakerMap(update);
  const { speakerMap: known, partial } = state;
  if (known && BigInt(speakerMap.revision) <= BigInt(known.revision)) return state;
  return {
    ...state,
    speakerMap,
    segments: projectSegmentSpeakers(state.segments, speakerMap, runId),
    partial: partial && projectSegmentSpeaker(partial, speakerMap, runId),
    summary: rewriteLiveSummarySpeakers(state.summary, speakerMap, runId),
  };
}

function takeLiveSummary(
  state: ConferenceLiveState,
  message: RealtimeLiveSummaryUpdate,
  { runId }: Event,
): ConferenceLiveState {
  const { speakerMap } = state;
  const update = parseLiveSummaryUpdate(message, undefined, '', speakerMap, runId);
  if (!update) return state;
  const applied = applyLiveSummaryUpdate(state.summary, update);
  const summary = speakerMap ? rewriteLiveSummarySpeakers(applied, speakerMap, runId) : applied;
  return summary === state.summary ? state : { ...state, summary };
}

/** What is shown after one more event. The same state when the event changes nothing. */
export function reduceConferenceLiveState(
  before: ConferenceLiveState,
  message: Pick<RunEvent, 'runId' | 'sequence' | 'event'>,
): ConferenceLiveState {
  const { runId, sequence, event } = message;
  const state = inRun(before, runId);
  switch (event.case) {
    case 'recordingState': {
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
      const id = `partial-${event.value.segmentId || sequence}`;
      const partial = { ...readSpokenLine(state, event.value, id, message), partial: true };
      return { ...state, partial };
    }
    case 'asrFinal': {
      const id = event.value.segmentId || `final-${sequence}`;
      const line = readSpokenLine(state, event.value, id, message);
      const segments = appendFinalTranscriptSegment(state.segments, line);
      return { ...state, segments, partial: undefined };
    }
    case 'asrRevision':
      return takeRevision(state, event.value, message);
    case 'speakerMapUpdated':
      return takeSpeakerMap(state, event.value, message);
    case 'liveSummary':
      return takeLiveSummary(state, event.value, message);
    default:
      return before;
  }
}
