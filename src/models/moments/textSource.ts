import { baseMimeType } from '#base/baseMimeType.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentSource } from '#models/moments/moment.ts';

const textTypes = new Set([
  'text/plain',
  'text/markdown',
  'text/x-markdown',
  'application/markdown',
]);

const hasText = ({ text }: { text?: string }): boolean => Boolean(text?.trim());

export const isTextFileSource = ({ type, mime_type = '' }: MomentSource): boolean =>
  type === 'file' && textTypes.has(baseMimeType(mime_type));

/** Whether the file of a source has arrived at the service. */
export const isStored = ({ asset_id, size_bytes = 0 }: MomentSource): boolean =>
  asset_id !== undefined && size_bytes > 0;

/** Whether there is something to read in a source. */
export const isReadable = (source: MomentSource): boolean =>
  hasText(source) || (isTextFileSource(source) && isStored(source));

/** Whether there is something to listen to in a source. */
export const isHeard = ({ type, mime_type = '' }: MomentSource): boolean =>
  type === 'audio' || /^(audio|video)\//i.test(mime_type);

/** Whether somebody wrote the moment instead of saying it. */
export function isTextSourcedDetail({
  moment,
  sources,
  recording,
  editable_transcript,
}: Pick<MomentDetail, 'moment' | 'sources' | 'recording' | 'editable_transcript'>): boolean {
  if (recording || sources.some(isHeard)) return false;
  const isWritten = moment.type === 'note' || moment.type === 'reflection';
  return (
    sources.some(
      (source) => (source.type === 'text' && hasText(source)) || isTextFileSource(source),
    ) ||
    (isWritten && Boolean(editable_transcript?.segments.length))
  );
}
