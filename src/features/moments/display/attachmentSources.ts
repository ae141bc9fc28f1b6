import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import { isTextFileSource, isTextSourcedDetail } from '#models/moments/textSource.ts';

/** Whether the moment consists of one text file whose content the page shows as the text of the moment. */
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

/** Returns the files of a moment that the page lists as attachments. */
export function attachmentSources(detail: MomentDetail): MomentSource[] {
  if (showsFileAsText(detail)) return [];
  const { recording, sources } = detail;
  const isPlayed = ({ asset_id }: MomentSource) => asset_id === recording?.asset.id;
  // The service may have joined several uploaded audio files into the recording. Don't list these files as attachments.
  const isJoined = recording !== undefined && !sources.some(isPlayed);
  return sources.filter(
    (source) =>
      source.asset_id !== undefined && !isPlayed(source) && !(isJoined && source.type === 'audio'),
  );
}
