import type { MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';

const trimmed = (texts: string[]): string[] => texts.map((text) => text.trim()).filter(Boolean);

/** Joins the texts from which a moment was made, with horizontal rules between them. */
const joinTextSources = (sources: readonly MomentSource[]): string =>
  trimmed(sources.flatMap(({ type, text }) => (type === 'text' && text ? [text] : []))).join(
    '\n\n---\n\n',
  );

/** Returns the text that the user wrote, in Markdown. If the text was edited, returns the latest version. */
export function sourceTextMarkdown({
  moment,
  sources,
  editable_transcript,
}: Pick<MomentDetail, 'moment' | 'sources' | 'editable_transcript'>): string {
  const segments = (editable_transcript?.segments ?? []).map(({ text }) => text);
  const isEdited = moment.transcript_user_edited || editable_transcript?.user_edited;
  return (
    (isEdited && trimmed(segments).join('\n\n')) ||
    joinTextSources(sources) ||
    segments.join('\n\n')
  );
}

/** Returns the transcript that stores edits of a written text, or undefined if the text is read-only. */
export const editableSourceTranscript = ({
  editable_transcript: transcript,
}: MomentDetail): EditableTranscript | undefined =>
  transcript && transcript.revision > 0 && transcript.segments.length > 0 ? transcript : undefined;
