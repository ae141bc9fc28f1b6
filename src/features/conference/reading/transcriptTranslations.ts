import { pickTextTranslation } from '#models/liveSummary/translations.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';

export function transcriptTranslationLanguages(transcript: EditableTranscript | null): string[] {
  const languages = new Set<string>();
  for (const { translations = [] } of transcript?.segments ?? [])
    for (const { language, text } of translations) if (text) languages.add(language.trim());
  languages.delete('');
  return [...languages];
}

/**
 * Returns the transcript in the given language, without lines that have no translation. An empty language returns the
 * original.
 */
export function translateTranscript(
  transcript: EditableTranscript,
  language: string,
): EditableTranscript {
  if (!language.trim()) return transcript;
  const segments = transcript.segments.flatMap((segment) => {
    const text = pickTextTranslation(segment.translations ?? [], language)?.trim();
    if (!text) return [];
    return text === segment.text ? segment : { ...segment, text };
  });
  const isSame =
    segments.length === transcript.segments.length &&
    segments.every((segment, index) => segment === transcript.segments[index]);
  // If no text differs, return the same object, so that the transcript doesn't render again.
  return isSame ? transcript : { ...transcript, segments };
}
