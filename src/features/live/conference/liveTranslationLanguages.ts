import { growingReader } from '#base/growingReader.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { normalizeLanguageKey } from '#models/liveSummary/translations.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

type Languages = Map<string, string>;

interface Translated {
  language: string;
}

/**
 * Adds the languages of the translations to `found`. If a language is spelled in several ways, the first spelling is
 * kept.
 */
function addLanguages(found: Languages, translations: readonly Translated[] = []): void {
  for (const { language } of translations) {
    const key = normalizeLanguageKey(language);
    if (key && !found.has(key)) found.set(key, language.trim());
  }
}

function noteBlock(found: Languages, block: LiveSummaryBlock): void {
  addLanguages(found, block.translations);
  addLanguages(found, block.content_translations);
}

/**
 * Returns a function that lists the languages into which a running session is translated. Each call reads only new
 * lines.
 */
export function translationLanguageReader() {
  const languagesOfLines = growingReader(
    (): Languages => new Map(),
    (found, line: LiveTranscriptSegment) => addLanguages(found, line.translations),
  );
  return ({
    segments,
    partial,
    summary,
  }: Pick<LiveContent, 'segments' | 'partial' | 'summary'>): string[] => {
    const found = new Map(languagesOfLines(segments));
    addLanguages(found, partial?.translations);
    for (const block of summary.blocks) noteBlock(found, block);
    return [...found.values()];
  };
}
