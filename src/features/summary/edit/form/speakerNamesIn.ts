import type { AnnotatedTexts } from '#models/summary/records.ts';

/** Returns the ids and current names of all speakers that a section mentions. */
export function speakerNamesIn(record: object): [speakerId: string, name: string][] {
  const { speaker_text: texts = {} } = record as AnnotatedTexts;
  const within = Object.entries(record).flatMap(([member, value]) =>
    member !== 'template_json' && typeof value === 'object' && value !== null
      ? speakerNamesIn(value)
      : [],
  );
  return [...Object.values(texts).flatMap(({ names }) => Object.entries(names)), ...within];
}
