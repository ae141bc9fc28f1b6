import type { ResolveSource } from '#features/summary/evidence/sourceJump.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { containsQuote } from '#ui/textAnchors/transcriptAnchor.ts';
import { readableTranscript } from './content.ts';

/**
 * Returns a function that replaces a quoted line of a recording with the user's correction, and removes quotes that the
 * text no longer contains. The summary still contains the old text.
 */
export function resolveCorrectedSource(detail: MomentDetail): ResolveSource {
  const { editable_transcript: transcript } = detail;
  // An edited note is stored as a single segment, so its segments aren't the quoted lines.
  const lines = isTextSourcedDetail(detail) ? [] : (readableTranscript(detail)?.segments ?? []);
  const linesById = new Map(lines.map((line) => [line.segment_id, line]));

  function isDeleted(quote: string): boolean {
    // Summaries may quote a text inexactly, so search only in a text that the user has edited.
    if (!transcript?.user_edited) return false;
    return !containsQuote(transcript.segments.map(({ text }) => text).join('\n'), quote);
  }

  return (source) => {
    const { text, speaker, locator } = source;
    if (locator?.kind !== 'transcript') return source;
    const line = linesById.get(locator.segment_id);
    if (!line) return isDeleted(text) ? { text: '', speaker } : source;
    const isCorrected = line.origin === 'user_edited' && !line.text.includes(text);
    return isCorrected ? { ...source, text: line.text } : source;
  };
}
