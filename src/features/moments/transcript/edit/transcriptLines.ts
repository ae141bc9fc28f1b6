import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { diffTranscriptRows, type TranscriptDraftRow } from './diffTranscriptRows.ts';

export type Line = Pick<TranscriptDraftRow, 'key' | 'text'>;
type Transcript = Pick<EditableTranscript, 'segments'>;

/**
 * Returns functions that convert the rows of an editor and the segments of a transcript to lines, and changed lines to
 * edits. A line keeps the key of its row after the service has given it an id.
 */
export function transcriptLines({ segments: opened }: Transcript) {
  const texts = new Map(opened.map(({ segment_id, text }) => [segment_id, text]));
  /** The ids of lines that were added here, by the key of their row. Other lines have their id as key. */
  const addedIds = new Map<string, string>();

  return {
    linesOf: (rows: readonly Line[]): Line[] =>
      rows.map(({ key, text }) => ({ key, text: text === texts.get(key) ? text : text.trim() })),

    storedLines({ segments }: Transcript): Line[] {
      const keys = new Map([...addedIds].map(([key, id]) => [id, key]));
      return segments.map(({ segment_id, text }) => ({
        key: keys.get(segment_id) ?? segment_id,
        text,
      }));
    },

    editsFor({ segments }: Transcript, lines: readonly Line[]): TranscriptEditInput[] {
      const ids = new Set(segments.map(({ segment_id }) => segment_id));
      const rows = lines.map((line) => {
        const id = addedIds.get(line.key) ?? line.key;
        return { ...line, segment_id: ids.has(id) ? id : undefined };
      });
      return diffTranscriptRows(segments, rows);
    },

    /** Finds the ids of new lines. `after` is the transcript that was saved with these lines. */
    noteAdded(lines: readonly Line[], before: Transcript, after: Transcript): void {
      const idsBefore = new Set(before.segments.map(({ segment_id }) => segment_id));
      const added = after.segments.filter(({ segment_id }) => !idsBefore.has(segment_id));
      for (const { key, text } of lines) {
        if (idsBefore.has(addedIds.get(key) ?? key)) continue;
        const index = added.findIndex((segment) => segment.text.trim() === text);
        if (index >= 0) addedIds.set(key, added.splice(index, 1)[0]!.segment_id);
      }
    },
  };
}

/**
 * Puts the user's changes into the lines of another person (`theirs`). If both have changed the same line, the other
 * person's version is kept, and `refuse` gets the user's line, with an empty text if the user has deleted it.
 */
export function mergeTranscriptLines(
  versions: [before: Line[], mine: Line[], theirs: Line[]],
  refuse: (line: Line) => void,
): Line[] {
  const [, mine, theirs] = versions;
  const [textsBefore, ownTexts, theirTexts] = versions.map(
    (lines) => new Map(lines.map(({ key, text }) => [key, text])),
  ) as [Map<string, string>, Map<string, string>, Map<string, string>];

  const merged = theirs.flatMap((line) => {
    const textBefore = textsBefore.get(line.key);
    const text = ownTexts.get(line.key);
    if (text === textBefore || text === line.text) return line;
    if (line.text === textBefore) return text === undefined ? [] : { ...line, text };
    refuse({ ...line, text: text ?? '' });
    return line;
  });

  /** The key of the line below which the next new line is inserted. */
  let above: string | undefined;
  for (const line of mine) {
    const textBefore = textsBefore.get(line.key);
    if (theirTexts.has(line.key)) above = line.key;
    else if (textBefore === undefined) {
      merged.splice(merged.findIndex(({ key }) => key === above) + 1, 0, line);
      above = line.key;
    }
    // The other person has deleted this line.
    else if (line.text !== textBefore) refuse(line);
  }
  return merged;
}
