import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { type Merge, mergeLines, mergeListed } from '#ui/saving/mergeLists.ts';
import { diffTranscriptRows, type TranscriptDraftRow } from './diffTranscriptRows.ts';

export type Line = Pick<TranscriptDraftRow, 'segment_id' | 'text'>;
type Transcript = Pick<EditableTranscript, 'segments'>;

/** Returns what identifies a line. A new line has no id yet, so it is identified by its text. */
const nameOf = ({ segment_id, text }: Line): string => segment_id ?? JSON.stringify(text);

function mergeItem(before: Line | undefined, mine: Line, theirs: Line): Line | undefined {
  const text = mergeLines(before?.text ?? '', mine.text, theirs.text);
  return text === undefined ? undefined : { ...mine, text };
}

/** The same line before and after an edit. Neighbouring lines without ids are combined into one change. */
interface LineChange {
  was: Line[];
  is: Line[];
}

function changesOf(before: Line[], after: Line[]): LineChange[] {
  const names = before.map(nameOf);
  const changes: LineChange[] = [];
  function add(was: Line[], is: Line[]): void {
    const last = changes.at(-1);
    const isNamed = [...was, ...is, ...(last?.was ?? []), ...(last?.is ?? [])].some(
      ({ segment_id }) => segment_id,
    );
    if (!last || isNamed) changes.push({ was, is });
    else {
      last.was.push(...was);
      last.is.push(...is);
    }
  }
  let next = 0;
  for (const line of after) {
    const lineIndex = names.indexOf(nameOf(line), next);
    if (lineIndex < 0) add([], [line]);
    else {
      for (const gone of before.slice(next, lineIndex)) add([gone], []);
      add([before[lineIndex]!], [line]);
      next = lineIndex + 1;
    }
  }
  for (const gone of before.slice(next)) add([gone], []);
  return changes;
}

const textsOf = (lines: Line[]): string[] => lines.map(({ text }) => text);

/**
 * Merges the edits of the user (`mine`) with those of another person (`theirs`). If both have changed the same line,
 * the other person's version is kept, and `refuse` gets the user's text.
 */
export const mergeTranscriptLines =
  (refuse: (words: string) => void): Merge<Line[]> =>
  (before, mine, theirs) => {
    const lines = changesOf(before, mine);
    const taken = new Set<LineChange>();
    let merged = theirs;

    /**
     * Applies the user's changes to `merged`. After a conflict, each half of the changes is tried separately, to refuse
     * only those that conflict.
     */
    function take(changes: LineChange[]): void {
      for (const change of changes) taken.add(change);
      const own = lines.flatMap((line) => (taken.has(line) ? line.is : line.was));
      const all = mergeListed([before, own, theirs], { nameOf, mergeItem });
      if (all) {
        merged = all;
        return;
      }
      for (const change of changes) taken.delete(change);
      if (changes.length < 2) {
        const textsBefore = changes.flatMap(({ was }) => textsOf(was));
        const words = changes.flatMap(({ is }) => textsOf(is));
        return refuse(words.filter((text) => !textsBefore.includes(text)).join('\n\n'));
      }
      const half = changes.length >> 1;
      take(changes.slice(0, half));
      take(changes.slice(half));
    }
    take(lines.filter(({ was, is }) => textsOf(was).join('\n') !== textsOf(is).join('\n')));
    return merged;
  };

/** Returns functions that convert the rows of an editor to lines, and changed lines to edits. */
export function transcriptLines({ segments: opened }: Transcript) {
  const texts = new Map(opened.map(({ segment_id, text }) => [segment_id, text]));

  function lineOf({ segment_id = '', text }: Line): Line {
    const before = texts.get(segment_id);
    if (before === undefined) return { text: text.trim() };
    return { segment_id, text: text === before ? text : text.trim() };
  }
  const linesOf = (rows: readonly Line[]): Line[] => rows.map(lineOf);

  function editsFor({ segments }: Transcript, lines: readonly Line[]): TranscriptEditInput[] {
    const added = segments.filter(({ segment_id }) => !texts.has(segment_id));
    const rows = lines.map((line) => {
      if (line.segment_id) return line;
      const index = added.findIndex((each) => each.text.trim() === line.text);
      return index < 0 ? line : added.splice(index, 1)[0]!;
    });
    return diffTranscriptRows(
      segments,
      rows.map((row, index) => ({ ...row, key: String(index) })),
    );
  }
  return { linesOf, editsFor };
}
