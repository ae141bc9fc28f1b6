import type { ArtifactContent } from '#schema/agent/summary/v1/artifact_pb.ts';
import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { fromJson } from '#schema/runtime.ts';

/** The plain text of a transcript in JSON, a line for each segment that has text, the speaker in front. */
function renderTranscriptJson(json: string): string {
  const { segments } = fromJson(MomentTranscriptSchema, json, { lenient: true });
  return segments
    .filter(({ text }) => text.trim())
    .map(({ speaker, text }) => [speaker?.displayName, text.trim()].filter(Boolean).join(': '))
    .join('\n');
}

/** A text that the service wrote into a file: here already, or to be loaded. */
export type TranscriptArtifact =
  | { text: string }
  | {
      download_url: string;
      /** The file holds segments, to be written out with `renderTranscriptJson`. */
      transcript_json?: boolean;
    };

/** What a file says; nothing when it says nothing, or holds JSON that is no transcript. */
export function readTranscriptFile(contents: string, isJson = false): string | undefined {
  const text = contents.trim();
  if (!text || !isJson) return text || undefined;
  try {
    return renderTranscriptJson(text) || undefined;
  } catch {
    return undefined;
  }
}

/** Nothing for an empty file, or for one that holds no text. */
export function parseTranscriptArtifact(
  artifact: ArtifactContent | undefined,
): TranscriptArtifact | undefined {
  if (!artifact) return undefined;
  const contentType = artifact.contentType.toLowerCase();
  const isJson = contentType.startsWith('application/json');
  if (!isJson && contentType && !contentType.startsWith('text/')) return undefined;
  const { location } = artifact;
  if (location.case === 'inlineContent') {
    const text = readTranscriptFile(new TextDecoder().decode(location.value), isJson);
    return text ? { text } : undefined;
  }
  if (!location.value) return undefined;
  return { download_url: location.value, ...(isJson && { transcript_json: true }) };
}
