import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { type Listed, type MergeTexts, mergeLines, mergeListed } from '#ui/saving/mergeLists.ts';
import { diffTranscriptRows, type TranscriptDraftRow } from './diffTranscriptRows.ts';

type Line = Pick<TranscriptDraftRow, 'segment_id' | 'text'>;
type Transcript = Pick<EditableTranscript, 'segments'>;

const readLines = (text: string): Line[] => JSON.parse(text);

/** One that was added since has no id yet, and is known by its words. */
const listed = ({ segment_id, text }: Line): Listed => ({
  name: segment_id ?? JSON.stringify(text),
  text: JSON.stringify({ segment_id, text }),
});

const mergeLine: MergeTexts = (...lines) => {
  const [before, mine, theirs] = lines.map((line): Line => JSON.parse(line));
  const text = mergeLines(before!.text, mine!.text, theirs!.text);
  return text === undefined ? undefined : JSON.stringify({ ...mine, text });
};

/** What two people have made of the same lines. */
export const mergeTranscriptLines: MergeTexts = (...texts) => {
  const [before, mine, theirs] = texts.map((text) => readLines(text).map(listed));
  const merged = mergeListed(before!, mine!, theirs!, mergeLine);
  return merged && `[${merged.join()}]`;
};

/** Lets all lines of a transcript be saved as one text, whatever ids the service gives to those that are added. */
export function transcriptLines({ segments: opened }: Transcript) {
  const texts = new Map(opened.map(({ segment_id, text }) => [segment_id, text]));

  function lineOf({ segment_id = '', text }: Line): Line {
    const before = texts.get(segment_id);
    if (before === undefined) return { text: text.trim() };
    return { segment_id, text: text === before ? text : text.trim() };
  }
  const textOf = (lines: readonly Line[]): string => JSON.stringify(lines.map(lineOf));

  function editsFor({ segments }: Transcript, text: string): TranscriptEditInput[] {
    const added = segments.filter(({ segment_id }) => !texts.has(segment_id));
    const rows = readLines(text).map((line) => {
      if (line.segment_id) return line;
      const place = added.findIndex((each) => each.text.trim() === line.text);
      return place < 0 ? line : added.splice(place, 1)[0]!;
    });
    return diffTranscriptRows(
      segments,
      rows.map((row, place) => ({ ...row, key: String(place) })),
    );
  }
  return { textOf, editsFor };
}
