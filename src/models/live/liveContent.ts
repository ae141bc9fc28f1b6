import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import { parseLiveSummaryUpdate } from '#models/liveSummary/messages.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { dropLiveSummarySegments } from '#models/liveSummary/segments.ts';
import { rewriteLiveSummarySpeakers } from '#models/liveSummary/speakers.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { applyLiveSummaryFrame } from '#models/liveSummary/growingSummary.ts';
import { projectSegmentSpeaker, projectSegmentSpeakers } from './segmentSpeakers.ts';
import {
  appendFinalTranscriptSegment,
  applyTranscriptRevision,
  withoutFragmentOf,
} from './transcriptLines.ts';

/** What is heard and summed up of a recording while it is made, on whichever device. */
export interface LiveContent {
  segments: LiveTranscriptSegment[];
  /** The line that is still spoken. */
  partial?: LiveTranscriptSegment;
  summary: LiveSummaryModel;
  /** The run that all of it belongs to. */
  runId?: string;
  speakerMap?: SpeakerMap;
}

/* Each gives the content after one more thing was heard: the same when that changes nothing. */

/** New lines under the speakers that the current map names. */
const named = (
  { speakerMap, runId }: LiveContent,
  lines: LiveTranscriptSegment[],
): LiveTranscriptSegment[] =>
  speakerMap && runId ? projectSegmentSpeakers(lines, speakerMap, runId) : lines;

/** Without a line, nothing is being recognised any more. */
export function withSpoken<Live extends LiveContent>(
  live: Live,
  line?: LiveTranscriptSegment,
): Live {
  if (!line) return live.partial ? { ...live, partial: undefined } : live;
  const [partial] = named(live, [line]);
  return { ...live, partial, segments: withoutFragmentOf(live.segments, line) };
}

export function withFinished<Live extends LiveContent>(
  live: Live,
  line: LiveTranscriptSegment,
): Live {
  const before = withoutFragmentOf(live.segments, line);
  const [finished] = named(live, [line]);
  return { ...live, segments: appendFinalTranscriptSegment(before, finished!) };
}

/** The line in progress will not be finished, so it stays as it is. */
export const withBrokenOff = <Live extends LiveContent>(live: Live): Live =>
  live.partial ? { ...live, segments: [...live.segments, live.partial], partial: undefined } : live;

/** Lines that were heard before all others. */
export function withEarlier<Live extends LiveContent>(
  live: Live,
  lines: LiveTranscriptSegment[],
): Live {
  const known = new Set(live.segments.map(({ id }) => id));
  const missing = lines.filter(({ id }) => !known.has(id));
  return { ...live, segments: [...named(live, missing), ...live.segments] };
}

export function withRevision<Live extends LiveContent>(
  live: Live,
  replacedIds: readonly string[],
  lines: LiveTranscriptSegment[],
): Live {
  const segments = applyTranscriptRevision(live.segments, replacedIds, named(live, lines));
  if (segments === live.segments) return live;
  const summary = dropLiveSummarySegments(live.summary, replacedIds, segments);
  return { ...live, segments, summary };
}

/** Shows everything under the speakers that the map names, unless it is an old one. */
export function withSpeakers<Live extends LiveContent>(
  live: Live,
  speakerMap: SpeakerMap,
  runId = live.runId ?? '',
): Live {
  const { speakerMap: known, partial } = live;
  if (known && BigInt(speakerMap.revision) <= BigInt(known.revision)) return live;
  return {
    ...live,
    speakerMap,
    segments: projectSegmentSpeakers(live.segments, speakerMap, runId),
    partial: partial && projectSegmentSpeaker(partial, speakerMap, runId),
    summary: rewriteLiveSummarySpeakers(live.summary, speakerMap, runId),
  };
}

/** `sessionId`: the transcription session whose lines the summary refers to, where their ids begin with it. */
export function withSummary<Live extends LiveContent>(
  live: Live,
  message: RealtimeLiveSummaryUpdate,
  sessionId = '',
): Live {
  const { speakerMap, runId } = live;
  const update = parseLiveSummaryUpdate(message, undefined, sessionId, speakerMap, runId);
  if (!update) return live;
  const applied = applyLiveSummaryFrame(live.summary, update);
  const summary = speakerMap ? rewriteLiveSummarySpeakers(applied, speakerMap, runId) : applied;
  return summary === live.summary ? live : { ...live, summary };
}
