import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { projectSegmentSpeaker } from '#models/live/segmentSpeakers.ts';
import { growingReader } from '#base/growingReader.ts';
import { countedKey, toneNameOf } from './speakerKeys.ts';

interface ShownLine {
  line: LiveTranscriptSegment;
  toneName: string;
}

/**
 * Returns functions that read the lines of a transcript. Each line is read only once, because there may be thousands of
 * them.
 */
export function lineReader(map?: SpeakerMap, runId = '') {
  const known = new WeakMap<LiveTranscriptSegment, ShownLine>();

  function read(heard: LiveTranscriptSegment): ShownLine {
    const before = known.get(heard);
    if (before) return before;
    const line = map ? projectSegmentSpeaker(heard, map, runId) : heard;
    const shown = { line, toneName: toneNameOf(line) };
    known.set(heard, shown);
    return shown;
  }

  const toneNames = growingReader(
    () => new Set<string>(),
    (names, heard: LiveTranscriptSegment) => names.add(read(heard).toneName),
  );
  const speakers = growingReader(
    () => new Set<string>(),
    (keys, heard: LiveTranscriptSegment) => {
      const key = countedKey(heard);
      if (key) keys.add(key);
    },
  );

  return {
    read,
    toneNames: (heard: readonly LiveTranscriptSegment[]): string[] => [...toneNames(heard)],
    countSpeakers(heard: readonly LiveTranscriptSegment[], partial?: LiveTranscriptSegment) {
      const keys = speakers(heard);
      const last = partial && countedKey(partial);
      return last && !keys.has(last) ? keys.size + 1 : keys.size;
    },
  };
}
