import type {
  EditableTranscript,
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { mergeLines } from '#ui/saving/mergeLists.ts';
import { hasNoConflict } from './hasNoConflict.ts';
import { sourceTextEdits } from './sourceTextEdits.ts';

type EditsOf<Edits> = (segments: readonly EditableTranscriptSegment[], text: string) => Edits;

/** What is written in a transcript while others may write there, too. */
export interface TranscriptText {
  /** What brings the text into the transcript; nothing where others have changed the same words. */
  editsOf: EditsOf<TranscriptEditInput[] | undefined>;
  /** Whether it can stand beside what others have made of the transcript since. */
  isBeside: (newest: EditableTranscript, known: EditableTranscript, text: string) => boolean;
}

/** Some segments, each of which is written whole. */
export const segmentsText = (editsOf: EditsOf<TranscriptEditInput[]>): TranscriptText => ({
  editsOf,
  isBeside(newest, known, text) {
    const edits = editsOf(known.segments, text);
    return (
      hasNoConflict(edits, known, newest) &&
      JSON.stringify(editsOf(newest.segments, text)) === JSON.stringify(edits)
    );
  },
});

/** The whole transcript, of which others may change other lines. `markdown` is how it was when the writing began. */
export function wholeText(opened: EditableTranscript, markdown: string): TranscriptText {
  const textOf = (transcript: EditableTranscript) =>
    transcript === opened ? markdown : transcript.segments.map(({ text }) => text).join('\n\n');
  /** The text without what is written here: as it was, or as others have changed it since. */
  let others = markdown;
  const withOthers = (text: string, theirs: string) =>
    theirs === markdown ? text : mergeLines(markdown, text, theirs);
  return {
    editsOf(segments, text) {
      const whole = withOthers(text, others);
      return whole === undefined ? undefined : sourceTextEdits(segments, whole);
    },
    isBeside(newest, known, text) {
      const theirs = mergeLines(textOf(known), others, textOf(newest));
      if (theirs === undefined || withOthers(text, theirs) === undefined) return false;
      others = theirs;
      return true;
    },
  };
}
