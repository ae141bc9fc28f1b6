import { isHttpUrl } from '#base/isHttpUrl.ts';
import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import { citationMomentReference } from '#routing/intents.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';

/** What the transcripts of the cited moments say, by moment and segment. */
export type CitedTranscripts = ReadonlyMap<number, ReadonlyMap<string, EditableTranscriptSegment>>;

/** Where a citation leads: to a moment, to a web page, to a page of the application, or nowhere. */
export function targetOfReference(reference: ProfileChatReference) {
  const moment = citationMomentReference(reference);
  // The address comes from outside: one that runs a script is no web page.
  const { source, url = '' } = reference;
  const webPage = source === 'open_web' && isHttpUrl(url) ? url : undefined;
  return { moment, webPage, path: profileReferencePath(reference) };
}

/** The cited words, as they were said where that is known, and who said them when. */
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
