import type { ResolveSource } from '#features/summary/evidence/sourceJump.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';

/**
 * Returns a function that replaces a quoted transcript line with the user's correction. The summary still contains the
 * old text.
 */
export function resolveCorrectedSource(transcript?: EditableTranscript): ResolveSource {
  const corrected = new Map(
    transcript?.segments
      .filter(({ origin }) => origin === 'user_edited')
      .map(({ segment_id, text }) => [segment_id, text]),
  );
  return (source) => {
    const { text, locator } = source;
    const now = locator?.kind === 'transcript' ? corrected.get(locator.segment_id) : undefined;
    return now === undefined || now.includes(text) ? source : { ...source, text: now };
  };
}
