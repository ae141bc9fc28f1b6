import { graphemesOf } from '#base/graphemes.ts';

/** What subtitles are made of. */
export interface CaptionSource {
  segment_id: string;
  text: string;
  speaker_id?: string;
  /** From the beginning of the recording. */
  start_ms: number;
  duration_ms?: number;
}

/** One line of a subtitle. Its times may lie between two milliseconds. */
export interface CaptionCue {
  id: string;
  startMs: number;
  endMs: number;
  text: string;
}

/** As wide as this many Latin letters. */
const lineWidth = 48;
/** How long a text is shown that does not tell. */
const assumedLength = 3000;

/** Here each letter is a character of its own, which a segmenter takes long to find out. */
const plain =
  /^[ -~\u00A0-\u024F\u3000-\u3029\u3030-\u3098\u309B-\u30FF\u4E00-\u9FFF\uAC00-\uD7A3\uFF01-\uFF5E]*$/;

const charactersOf = (text: string): string[] =>
  plain.test(text) ? text.split('') : graphemesOf(text);

/** Chinese, Japanese and Korean characters are twice as wide as Latin ones. */
const widthOf = (character: string): number => (/^[ -~]$/.test(character) ? 1 : 2);

/** What closes a sentence or a quotation stays on its line, though it is full. */
const closes = (character: string): boolean =>
  /^[\p{Pe}\p{Pf}.,!?:;…、。，．！？：；]$/u.test(character);

const textWidth = (text: string): number =>
  [...text].reduce((width, character) => width + widthOf(character), 0);

/** Breaks at a blank, unless that would leave the line half empty. */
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

/** The lines of a text share its time by their length. */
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

/** Whether subtitles can show a text: it says something, and when. */
export const isCaptionable = ({ start_ms, text }: CaptionSource): boolean =>
  Number.isFinite(start_ms) && start_ms >= 0 && text.trim() !== '';

/** Subtitles in order of time. No text covers the next one, unless two people begin at once. */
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
    const length = Number.isFinite(duration_ms) && duration_ms > 0 ? duration_ms : assumedLength;
    return cuesOf(segment, start_ms, Math.min(start_ms + length, endOf.get(start_ms)!));
  });
}
