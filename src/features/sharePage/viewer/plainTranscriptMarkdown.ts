import { hasAudio } from '#models/moments/textSource.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';

/**
 * Returns the text of a written moment, such as a note, as Markdown. Returns an empty string if the moment has sound.
 */
export function plainTranscriptMarkdown({ moment, transcript }: SharedMomentView): string {
  const { sources, type } = moment;
  const isWritten =
    type === 'note' || type === 'reflection' || sources.some((source) => source.type === 'text');
  if (sources.some(hasAudio) || !isWritten) return '';
  const lines = transcript?.segments.map(({ text }) => text) ?? [];
  const notes = sources.flatMap(({ type: kind, text = '' }) =>
    kind === 'text' && text.trim() ? text : [],
  );
  return lines.join('\n\n').trim() || notes.join('\n\n');
}
