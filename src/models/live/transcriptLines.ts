import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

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

/** A line that broke off stays only until its sentence is heard whole, which begins where it began. */
export function withoutFragmentOf(
  lines: LiveTranscriptSegment[],
  { start_ms = Infinity }: LiveTranscriptSegment,
): LiveTranscriptSegment[] {
  const last = lines.at(-1);
  const isFragment = last?.partial && (last.start_ms ?? 0) >= start_ms;
  return isFragment ? lines.slice(0, -1) : lines;
}
