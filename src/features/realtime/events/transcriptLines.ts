import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';

/** Adds a finished line. Punctuation that it begins with belongs to the sentence before it. */
export function appendFinalTranscriptSegment(
  lines: readonly LiveTranscriptSegment[],
  line: LiveTranscriptSegment,
): LiveTranscriptSegment[] {
  const last = lines.at(-1);
  const marks = /^[。！？；，、.!?;,]+/.exec(line.text)?.[0];
  if (!last || !marks) return [...lines, line];
  const text = line.text.slice(marks.length).trimStart();
  const completed = { ...last, text: last.text + marks };
  return [...lines.slice(0, -1), completed, ...(text ? [{ ...line, text }] : [])];
}

/** Puts new lines in place of finished ones. A revision of lines that were never seen changes nothing. */
export function applyTranscriptRevision(
  lines: LiveTranscriptSegment[],
  replacedIds: readonly string[],
  newLines: readonly LiveTranscriptSegment[],
): LiveTranscriptSegment[] {
  const isReplaced = ({ segment_id }: LiveTranscriptSegment) =>
    segment_id !== undefined && replacedIds.includes(segment_id);
  const place = lines.findIndex(isReplaced);
  if (place < 0) return lines;
  const after = lines.slice(place).filter((line) => !isReplaced(line));
  return [...lines.slice(0, place), ...newLines, ...after];
}

/** A time of the session's audio on the time line of the whole recording. */
export function realtimeTranscriptGlobalMs(value: bigint | number, offsetMs: number): number {
  const ms = Number(value);
  return Math.max(0, Math.round(Number.isFinite(ms) ? ms + offsetMs : offsetMs));
}

/** Whether a finished line says what the line in progress said; the two ends may differ a little. */
export const realtimeFinalCoversPartial = (
  partialEndMs: number,
  finalEndMs: number,
  toleranceMs = 1000,
): boolean => partialEndMs <= 0 || finalEndMs <= 0 || finalEndMs + toleranceMs >= partialEndMs;
