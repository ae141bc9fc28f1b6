import { projectSegmentSpeaker, projectSegmentSpeakers } from './segmentSpeakers.ts';
import { rewriteLiveSummarySpeakers } from '#records/liveSummary/speakers.ts';
import type { SpeakerMap } from '#records/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { channel } from '../channel/channel.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { publishLiveSummary } from './publishSummary.ts';
import { publishLiveTranscript } from './publishTranscript.ts';

/** Shows everything that was said and summed up under the speakers that the map names, unless it is an old one. */
export function applySpeakerMap(map: SpeakerMap, runKey: string): void {
  const { transcript } = channel;
  const revision = BigInt(map.revision);
  if (revision < transcript.speakerMapRevision) return;
  transcript.speakerMapRevision = revision;
  transcript.speakerMap = map;
  transcript.lines = projectSegmentSpeakers(transcript.lines, map, runKey);
  transcript.partial &&= projectSegmentSpeaker(transcript.partial, map, runKey);
  publishLiveTranscript();
  publishLiveSummary(rewriteLiveSummarySpeakers(transcript.liveSummary, map, runKey));
}

/** A new line under the speaker that the current map names. */
export function withCurrentSpeaker<Line extends LiveTranscriptSegment | undefined>(
  line: Line,
): Line | LiveTranscriptSegment {
  const { speakerMap } = channel.transcript;
  const { runId } = channel.session;
  return line && speakerMap && runId ? projectSegmentSpeaker(line, speakerMap, runId) : line;
}

/** Applies what is known of the speakers of the current run, whoever found it out. */
export function applyKnownSpeakerMap(): void {
  const { runId } = channel.session;
  const map = useSpeakerCorrectionStore.getState().maps[runId];
  if (map && map !== channel.transcript.speakerMap) applySpeakerMap(map, runId);
}

useSpeakerCorrectionStore.subscribe(applyKnownSpeakerMap);
