import { isHttpUrl } from '#base/isHttpUrl.ts';
import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { citationMomentReference } from '#routing/intents.ts';

/** The lines of all cited transcripts, by moment id and segment id. */
export type CitedTranscripts = ReadonlyMap<number, ReadonlyMap<string, EditableTranscriptSegment>>;

/**
 * Returns what a click on a citation opens: a moment, a web page or a page of the application. All three may be
 * undefined.
 */
export function targetOfReference(reference: ProfileChatReference) {
  const moment = citationMomentReference(reference);
  // The URL comes from the web and could run a script, so allow only web pages.
  const { source, url = '' } = reference;
  const webPage = source === 'open_web' && isHttpUrl(url) ? url : undefined;
  return { moment, webPage, path: profileReferencePath(reference) };
}

/**
 * Returns the cited text, its speaker and its time. If the transcript isn't available, the text comes from the citation
 * itself.
 */
export function citedWords(reference: ProfileChatReference, transcripts: CitedTranscripts) {
  const moment = citationMomentReference(reference);
  const transcript = moment && transcripts.get(moment.momentId);
  const segments = moment?.segmentIds.flatMap((id) => transcript?.get(id) ?? []) ?? [];
  const [first] = segments;
  const timed = first && (first.start_ms > 0 || (first.duration_ms ?? 0) > 0);
  return {
    speaker: first?.speaker_display_name ?? first?.speaker_id,
    startMs: timed ? first.start_ms : undefined,
    text: segments.length > 0 ? segments.map(({ text }) => text).join(' ') : reference.content,
  };
}
