import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { fromJson } from '#schema/runtime.ts';

/** The plain text of a transcript in JSON, a line for each segment that has text, the speaker in front. */
export function renderTranscriptJson(json: string): string {
  const { segments } = fromJson(MomentTranscriptSchema, json, { lenient: true });
  return segments
    .filter(({ text }) => text.trim())
    .map(({ speaker, text }) => [speaker?.displayName, text.trim()].filter(Boolean).join(': '))
    .join('\n');
}
