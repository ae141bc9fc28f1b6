/*
 * Decides from a moment's sources whether it holds text or audio, and whether it was written
 * rather than recorded. Audio takes precedence: one audio source or a recording is enough to rule
 * out a written moment.
 */
import { baseMimeType } from '#base/baseMimeType.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';

/**
 * Compared with the result of `baseMimeType`, so the entries have no parameters such as a charset.
 */
const textTypes = new Set([
  'text/plain',
  'text/markdown',
  'text/x-markdown',
  'application/markdown',
]);

/**
 * Text that consists only of white space counts as no text.
 */
const hasText = ({ text }: { text?: string }): boolean => Boolean(text?.trim());

export const isTextFileSource = ({ type, mime_type = '' }: MomentSource): boolean =>
  type === 'file' && textTypes.has(baseMimeType(mime_type));

/** Whether the service has stored the file of the source. */
export const isStored = ({ asset_id, size_bytes = 0 }: MomentSource): boolean =>
  asset_id !== undefined && size_bytes > 0;

/** Whether the source contains text. */
export const isReadable = (source: MomentSource): boolean =>
  hasText(source) || (isTextFileSource(source) && isStored(source));

/**
 * The MIME type is checked too, so an uploaded file of type "video/mp4" counts as audio although
 * its source type is "file".
 */
export const hasAudio = ({ type, mime_type = '' }: MomentSource): boolean =>
  type === 'audio' || /^(audio|video)\//i.test(mime_type);

/** Whether the moment was written, not recorded. */
export function isTextSourcedDetail({
  moment,
  sources,
  recording,
  editable_transcript,
}: Pick<MomentDetail, 'moment' | 'sources' | 'recording' | 'editable_transcript'>): boolean {
  if (recording || sources.some(hasAudio)) return false;
  const isWritten = moment.type === 'note' || moment.type === 'reflection';
  // An editable transcript is proof of writing only for notes and reflections. For other types, a
  // text source or a text file is required.
  return (
    sources.some(
      (source) => (source.type === 'text' && hasText(source)) || isTextFileSource(source),
    ) ||
    (isWritten && Boolean(editable_transcript?.segments.length))
  );
}
