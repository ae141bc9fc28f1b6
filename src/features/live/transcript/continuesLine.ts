import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** After a minute the reader is told again who speaks. */
const longestTurnMs = 60_000;

const speakerOf = (line: LiveTranscriptSegment): string | undefined =>
  line.speaker_key || line.speaker?.trim() || line.speaker_id;

/** Whether a line needs no name of its own, because the same person goes on. */
export function continuesLine(
  line: LiveTranscriptSegment,
  previous?: LiveTranscriptSegment,
): boolean {
  const speaker = speakerOf(line);
  if (!previous || !speaker || speaker !== speakerOf(previous)) return false;
  if (line.start_ms === undefined || previous.start_ms === undefined) return true;
  return line.start_ms - previous.start_ms < longestTurnMs;
}
