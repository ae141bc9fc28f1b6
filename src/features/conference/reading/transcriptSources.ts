import type { LabelSpeaker } from '#features/moments/transcript/speakerLabels.ts';
import type { ResolveSource } from '#features/summary/evidence/sourceJump.ts';
import type { EvidenceSource } from '#models/summary/records.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

/** Matches the id of a transcript line. Some summaries contain this id in place of a quotation. */
const lineName = /^pp(?:[_:-][\w.-]+|\d+)$/i;
const enclosed = /^(?:\[.*\]|`.*`|".*"|'.*')$/s;

function unquoted(text: string): string {
  const key = text.trim();
  return enclosed.test(key) ? key.slice(1, -1).trim() : key;
}

/**
 * Returns a function that completes evidence with the words of its transcript line. If the line doesn't exist, the
 * evidence gets an empty text.
 */
export function resolveTranscriptSource(
  segments: readonly EditableTranscriptSegment[],
  labelSpeaker: LabelSpeaker,
): ResolveSource {
  const segmentsById = new Map(segments.map((segment) => [segment.segment_id, segment]));
  return (source: EvidenceSource) => {
    const { text, speaker, locator } = source;
    if (locator?.kind === 'text') return source;
    const key = segmentsById.has(text) ? text : unquoted(text);
    const isName = ['', locator?.segment_id].includes(key) || text === locator?.segment_id;
    if (!isName && !segmentsById.has(key) && !lineName.test(key)) return source;
    const segment = segmentsById.get(locator?.segment_id ?? '') ?? segmentsById.get(key);
    if (!segment?.text.trim()) return { ...source, text: '' };
    const { segment_id, start_ms, duration_ms = 0 } = segment;
    return {
      ...source,
      text: segment.text,
      speaker: labelSpeaker(segment)?.text || speakerLabel(segment.speaker_display_name) || speaker,
      locator: { kind: 'transcript', segment_id, start_ms, duration_ms },
    };
  };
}
