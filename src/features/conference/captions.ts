import { graphemesOf } from '#base/graphemes.ts';

/** The parts of a transcript segment from which subtitles are made. */
export interface CaptionSource {
  segment_id: string;
  text: string;
  speaker_id?: string;
  /** Milliseconds from the beginning of the recording. */
  start_ms: number;
  duration_ms?: number;
}

/** One line of a subtitle. Its times can be fractions of a millisecond. */
export interface CaptionCue {
  id: string;
  startMs: number;
  endMs: number;
  text: string;
}

/** Maximum width of a line, counted in Latin letters. */
const lineWidth = 48;
/** How long a text without a duration is shown. */
const assumedLengthMs = 3000;

/** Matches texts that can be split into characters without the segmenter, which is slow. */
const plain =
  /^[ -~\u00A0-\u024F\u3000-\u3029\u3030-\u3098\u309B-\u30FF\u4E00-\u9FFF\uAC00-\uD7A3\uFF01-\uFF5E]*$/;

const charactersOf = (text: string): string[] =>
  plain.test(text) ? text.split('') : graphemesOf(text);

/**
 * Returns 2 for all characters beyond ASCII, because Chinese, Japanese and Korean ones are twice as wide as Latin
 * letters.
 */
const widthOf = (character: string): number => (/^[ -~]$/.test(character) ? 1 : 2);

/** Whether a character closes a sentence or quotation. Such a character stays on its line even if the line is full. */
const closes = (character: string): boolean =>
  /^[\p{Pe}\p{Pf}.,!?:;…、。，．！？：；]$/u.test(character);

const textWidth = (text: string): number =>
  [...text].reduce((width, character) => width + widthOf(character), 0);

/** Breaks a full line at its last space, or within the word if the line would be half empty otherwise. */
function breakLine(line: string): [line: string, rest: string] {
  const blank = line.lastIndexOf(' ');
  return blank > line.length / 2 ? [line.slice(0, blank), line.slice(blank + 1)] : [line, ''];
}

export function wrapCaptionLines(text: string): string[] {
  const lines: string[] = [];
  let line = '';
  let width = 0;
  for (const character of charactersOf(text.replace(/\s+/g, ' ').trim())) {
    if (width + widthOf(character) > lineWidth && !closes(character)) {
      const [full, rest] = breakLine(line);
      lines.push(full);
      line = rest;
      width = textWidth(rest);
    }
    line += character;
    width += widthOf(character);
  }
  return [...lines, line].map((full) => full.trim()).filter(Boolean);
}

/** Divides the time of a text among its lines by their length. */
function cuesOf({ segment_id, text }: CaptionSource, startMs: number, endMs: number): CaptionCue[] {
  const lines = wrapCaptionLines(text);
  const total = lines.join('').length;
  const timeAfter = (length: number) => startMs + ((endMs - startMs) * length) / total;
  let said = 0;
  return lines.map((line, index) => {
    const before = said;
    said += line.length;
    return {
      id: `${segment_id}-${index}`,
      startMs: timeAfter(before),
      endMs: timeAfter(said),
      text: line,
    };
  });
}

/** Whether a segment can be shown as a subtitle. It needs a text and a valid start. */
export const isCaptionable = ({ start_ms, text }: CaptionSource): boolean =>
  Number.isFinite(start_ms) && start_ms >= 0 && text.trim() !== '';

/**
 * Returns the subtitles in order of time. The subtitles of a segment end after its duration, or as soon as another
 * segment begins.
 */
export function conferenceCaptionCues(segments: readonly CaptionSource[]): CaptionCue[] {
  const beginnings = new Map(
    segments
      .filter(isCaptionable)
      .map((segment) => [`${segment.start_ms} ${segment.speaker_id ?? ''}`, segment]),
  );
  const ordered = [...beginnings.values()].sort((one, other) => one.start_ms - other.start_ms);
  const starts = [...new Set(ordered.map(({ start_ms }) => start_ms))];
  const endOf = new Map(starts.map((start, index) => [start, starts[index + 1] ?? Infinity]));
  return ordered.flatMap((segment) => {
    const { start_ms, duration_ms = 0 } = segment;
    const length = Number.isFinite(duration_ms) && duration_ms > 0 ? duration_ms : assumedLengthMs;
    return cuesOf(segment, start_ms, Math.min(start_ms + length, endOf.get(start_ms)!));
  });
}
