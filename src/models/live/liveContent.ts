import { applyLiveSummaryFrame } from '#models/liveSummary/growingSummary.ts';
import { parseLiveSummaryUpdate } from '#models/liveSummary/messages.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { dropLiveSummarySegments } from '#models/liveSummary/segments.ts';
import { rewriteLiveSummarySpeakers } from '#models/liveSummary/speakers.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import { projectSegmentSpeaker, projectSegmentSpeakers } from './segmentSpeakers.ts';
import {
  appendFinalTranscriptSegment,
  applyTranscriptRevision,
  withoutFragmentOf,
} from './transcriptLines.ts';

/** The transcript and the summary of a recording in progress, on this device or another. */
export interface LiveContent {
  segments: LiveTranscriptSegment[];
  /** The line that is still being recognised. */
  partial?: LiveTranscriptSegment;
  summary: LiveSummaryModel;
  /** The run to which all of the content belongs. */
  runId?: string;
  speakerMap?: SpeakerMap;
}

/* The functions below return the content after a change, or the same object if nothing has changed. */

/** Assigns new lines to the speakers in the current speaker map. */
const assignSpeakers = (
  { speakerMap, runId }: LiveContent,
  lines: LiveTranscriptSegment[],
): LiveTranscriptSegment[] =>
  speakerMap && runId ? projectSegmentSpeakers(lines, speakerMap, runId) : lines;

/** Updates the line that is still being recognised. If `line` is undefined, removes that line. */
export function withPartialLine<Live extends LiveContent>(
  live: Live,
  line?: LiveTranscriptSegment,
): Live {
  if (!line) return live.partial ? { ...live, partial: undefined } : live;
  const [partial] = assignSpeakers(live, [line]);
  return { ...live, partial, segments: withoutFragmentOf(live.segments, line) };
}

export function withFinished<Live extends LiveContent>(
  live: Live,
  line: LiveTranscriptSegment,
): Live {
  const before = withoutFragmentOf(live.segments, line);
  const [finished] = assignSpeakers(live, [line]);
  return { ...live, segments: appendFinalTranscriptSegment(before, finished!) };
}

/** Keeps the unfinished line as it is, because its recognition was interrupted. */
export const withInterruptedLine = <Live extends LiveContent>(live: Live): Live =>
  live.partial ? { ...live, segments: [...live.segments, live.partial], partial: undefined } : live;

/** Adds lines that were spoken before all known lines. */
export function withEarlier<Live extends LiveContent>(
  live: Live,
  lines: LiveTranscriptSegment[],
): Live {
  const liveIds = new Set(live.segments.map(({ id }) => id));
  const missing = lines.filter(({ id }) => !liveIds.has(id));
  return { ...live, segments: [...assignSpeakers(live, missing), ...live.segments] };
}

export function withRevision<Live extends LiveContent>(
  live: Live,
  replacedIds: readonly string[],
  lines: LiveTranscriptSegment[],
): Live {
  const segments = applyTranscriptRevision(live.segments, replacedIds, assignSpeakers(live, lines));
  if (segments === live.segments) return live;
  const summary = dropLiveSummarySegments(live.summary, replacedIds, segments);
  return { ...live, segments, summary };
}

/** Assigns the lines and the summary to the speakers in a speaker map, unless the map is outdated. */
export function withSpeakers<Live extends LiveContent>(
  live: Live,
  speakerMap: SpeakerMap,
  runId = live.runId ?? '',
): Live {
  const { speakerMap: currentMap, partial } = live;
  if (currentMap && BigInt(speakerMap.revision) <= BigInt(currentMap.revision)) return live;
  return {
    ...live,
    speakerMap,
    segments: projectSegmentSpeakers(live.segments, speakerMap, runId),
    partial: partial && projectSegmentSpeaker(partial, speakerMap, runId),
    summary: rewriteLiveSummarySpeakers(live.summary, speakerMap, runId),
  };
}

/**
 * Applies an update of the live summary. `sessionId` is needed if the ids of the transcript's lines begin with this id.
 */
export function withSummary<Live extends LiveContent>(
  live: Live,
  message: RealtimeLiveSummaryUpdate,
  sessionId = '',
): Live {
  const { speakerMap, runId } = live;
  const update = parseLiveSummaryUpdate(message, { idPrefix: sessionId, speakerMap, runId });
  if (!update) return live;
  const applied = applyLiveSummaryFrame(live.summary, update);
  const summary = speakerMap ? rewriteLiveSummarySpeakers(applied, speakerMap, runId) : applied;
  return summary === live.summary ? live : { ...live, summary };
}
