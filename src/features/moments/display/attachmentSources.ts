import { baseMimeType } from '#base/baseMimeType.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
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

/**
 * Returns the audio files that the service has joined into the recording. Only files of the recording's type can be
 * joined. If there are none, the recording is the live sound, which holds the sound of all files.
 */
function joinedSources({ recording, sources }: MomentDetail): MomentSource[] {
  if (!recording || sources.some(({ asset_id }) => asset_id === recording.asset.id)) return [];
  const files = sources.filter(({ type }) => type === 'audio');
  const type = baseMimeType(recording.asset.mime_type);
  const joined = files.filter(({ mime_type = '' }) => baseMimeType(mime_type) === type);
  return joined.length > 0 ? joined : files;
}

/** Returns the files of a moment that the page lists as attachments. */
export function attachmentSources(detail: MomentDetail): MomentSource[] {
  if (showsFileAsText(detail)) return [];
  const { recording, sources } = detail;
  const played = joinedSources(detail);
  return sources.filter(
    (source) =>
      source.asset_id !== undefined &&
      source.asset_id !== recording?.asset.id &&
      !played.includes(source),
  );
}
