import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** After this time, the name of the speaker is shown again. */
const longestTurnMs = 60_000;

const speakerOf = (line: LiveTranscriptSegment): string | undefined =>
  line.speaker_key || line.speaker?.trim() || line.speaker_id;

/** Whether a line needs no speaker name, because the speaker of the previous line continues. */
export function continuesLine(
  line: LiveTranscriptSegment,
  previous?: LiveTranscriptSegment,
): boolean {
  const speaker = speakerOf(line);
  if (!previous || !speaker || speaker !== speakerOf(previous)) return false;
  if (line.start_ms === undefined || previous.start_ms === undefined) return true;
  return line.start_ms - previous.start_ms < longestTurnMs;
}
