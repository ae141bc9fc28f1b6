/*
 * Keeps the display form of each segment, and gathers tone names and speaker keys from the
 * finished lines. All results belong to one speaker map and one run, so a change of either needs a
 * new reader.
 */
import { growingReader } from '#base/growingReader.ts';
import { projectSegmentSpeaker } from '#models/live/segmentSpeakers.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { countedKey, toneNameOf } from './speakerKeys.ts';

interface ShownLine {
  line: LiveTranscriptSegment;
  toneName: string;
}

/**
 * Returns functions that prepare the lines of a transcript for display. Each line is prepared only once, because there
 * may be thousands of them.
 */
export function lineReader(map?: SpeakerMap, runId = '') {
  const shownBySegment = new WeakMap<LiveTranscriptSegment, ShownLine>();

  function read(segment: LiveTranscriptSegment): ShownLine {
    // The cache goes by object identity, so a changed segment must arrive as a new object to be
    // prepared again.
    const before = shownBySegment.get(segment);
    if (before) return before;
    const line = map ? projectSegmentSpeaker(segment, map, runId) : segment;
    const shown = { line, toneName: toneNameOf(line) };
    shownBySegment.set(segment, shown);
    return shown;
  }

  const toneNames = growingReader(
    () => new Set<string>(),
    (names, segment: LiveTranscriptSegment) => names.add(read(segment).toneName),
  );
  const speakers = growingReader(
    () => new Set<string>(),
    (keys, segment: LiveTranscriptSegment) => {
      // The key comes from the original segment, so names from the speaker map do not change the
      // count.
      const key = countedKey(segment);
      if (key) keys.add(key);
    },
  );

  return {
    read,
    toneNames: (segments: readonly LiveTranscriptSegment[]): string[] => [...toneNames(segments)],
    countSpeakers(segments: readonly LiveTranscriptSegment[], partial?: LiveTranscriptSegment) {
      const keys = speakers(segments);
      // The partial line is only compared, not added to the set of the finished lines. With Ann in
      // the set, a partial line by Ben gives 2, and one by Ann gives 1.
      const last = partial && countedKey(partial);
      return last && !keys.has(last) ? keys.size + 1 : keys.size;
    },
  };
}
