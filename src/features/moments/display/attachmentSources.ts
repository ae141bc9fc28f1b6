import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import { isTextFileSource, isTextSourcedDetail } from '#models/moments/textSource.ts';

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
export function attachmentSources(detail: MomentDetail): MomentSource[] {
  if (showsFileAsText(detail)) return [];
  const { recording, sources } = detail;
  const isPlayed = ({ asset_id }: MomentSource) => asset_id === recording?.asset.id;
  // What is played may have been joined from what was sent.
  const isJoined = recording !== undefined && !sources.some(isPlayed);
  return sources.filter(
    (source) =>
      source.asset_id !== undefined && !isPlayed(source) && !(isJoined && source.type === 'audio'),
  );
}
