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

/** The files of a moment that it does not show otherwise. */
export const attachmentSources = (detail: MomentDetail): MomentSource[] =>
  showsFileAsText(detail)
    ? []
    : detail.sources.filter(
        ({ asset_id }) => asset_id !== undefined && asset_id !== detail.recording?.asset.id,
      );
