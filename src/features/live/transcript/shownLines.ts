import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import type { SpeakerMap } from '#features/speakers/map/speakerMap.ts';
import { projectSegmentSpeaker } from '../segmentSpeakers.ts';
import { toneNameOf } from './speakerKeys.ts';

interface ShownLine {
  line: LiveTranscriptSegment;
  toneName: string;
}

/** Reads each line once, so that one more costs nothing for the thousands before it. */
export function lineReader(
  map?: SpeakerMap,
  runId = '',
): (line: LiveTranscriptSegment) => ShownLine {
  const known = new WeakMap<LiveTranscriptSegment, ShownLine>();
  return (heard) => {
    const read = known.get(heard);
    if (read) return read;
    const line = map ? projectSegmentSpeaker(heard, map, runId) : heard;
    const shown = { line, toneName: toneNameOf(line) };
    known.set(heard, shown);
    return shown;
  };
}
