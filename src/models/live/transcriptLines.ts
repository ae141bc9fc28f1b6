import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/**
 * Adds a finished line. Punctuation at its beginning belongs to the previous sentence, and moves to the previous line.
 */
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

/** Replaces finished lines with new lines. Returns the same array if none of the replaced lines is in it. */
export function applyTranscriptRevision(
  lines: LiveTranscriptSegment[],
  replacedIds: readonly string[],
  newLines: readonly LiveTranscriptSegment[],
): LiveTranscriptSegment[] {
  const isReplaced = ({ segment_id }: LiveTranscriptSegment) =>
    segment_id !== undefined && replacedIds.includes(segment_id);
  const index = lines.findIndex(isReplaced);
  if (index < 0) return lines;
  const after = lines.slice(index).filter((line) => !isReplaced(line));
  return [...lines.slice(0, index), ...newLines, ...after];
}

/** Removes an interrupted last line if the new line begins no later, because the new line then repeats its words. */
export function withoutFragmentOf(
  lines: LiveTranscriptSegment[],
  { start_ms = Infinity }: LiveTranscriptSegment,
): LiveTranscriptSegment[] {
  const last = lines.at(-1);
  const isFragment = last?.partial && (last.start_ms ?? 0) >= start_ms;
  return isFragment ? lines.slice(0, -1) : lines;
}
