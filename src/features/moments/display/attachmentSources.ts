import type { MomentDetail } from '#records/moments/momentDetail.ts';
import type { MomentSource } from '#records/moments/moment.ts';
import { isTextFileSource, isTextSourcedDetail } from '#records/moments/textSource.ts';

/** Whether the moment shows its one text file as its text. */
function showsFileAsText(detail: MomentDetail): boolean {
  const { moment, sources, editable_transcript } = detail;
  return (
    (moment.type === 'note' || moment.type === 'file') &&
    sources.length === 1 &&
    isTextFileSource(sources[0]!) &&
    Boolean(editable_transcript?.segments.length) &&
    isTextSourcedDetail(detail)
  );
}

/** Whether the source is heard with the recording, which the service may have made anew of all that was sent. */
const isPartOfRecording = (
  { moment, recording }: MomentDetail,
  { asset_id, type, mime_type }: MomentSource,
): boolean =>
  recording !== undefined &&
  (asset_id === recording.asset.id ||
    (moment.type === 'conversation' &&
      type === 'audio' &&
      mime_type === recording.asset.mime_type));

/** The files of a moment that it does not show otherwise. */
export const attachmentSources = (detail: MomentDetail): MomentSource[] =>
  showsFileAsText(detail)
    ? []
    : detail.sources.filter(
        (source) => source.asset_id !== undefined && !isPartOfRecording(detail, source),
      );
