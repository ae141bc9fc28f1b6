import type { ConferenceLiveState } from '#features/live/events/liveState.ts';

/** The languages into which a running session is translated, in the order in which they appeared. */
export function collectLiveTranslationLanguages({
  segments,
  partial,
  summary,
}: Pick<ConferenceLiveState, 'segments' | 'partial' | 'summary'>): string[] {
  const translations = [
    ...[...segments, ...(partial ? [partial] : [])].flatMap((line) => line.translations ?? []),
    ...summary.blocks.flatMap((block) => [
      ...(block.translations ?? []),
      ...(block.content_translations ?? []),
    ]),
  ];
  const found = new Map<string, string>();
  for (const { language } of translations) {
    const code = language.trim();
    const key = code.toLowerCase().replaceAll('_', '-');
    if (code && !found.has(key)) found.set(key, code);
  }
  return [...found.values()];
}
