import type { ArtifactContent } from '#schema/agent/summary/v1/artifact_pb.ts';
import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { fromJson } from '#schema/runtime.ts';

/**
 * Converts a JSON transcript to plain text, with one line for each segment. The name of the speaker precedes the text.
 */
function renderTranscriptJson(json: string): string {
  const { segments } = fromJson(MomentTranscriptSchema, json, { lenient: true });
  return segments
    .filter(({ text }) => text.trim())
    .map(({ speaker, text }) => [speaker?.displayName, text.trim()].filter(Boolean).join(': '))
    .join('\n');
}

/** A text that the service has stored as a file: either the text itself, or the URL of the file. */
export type TranscriptArtifact =
  | { text: string }
  | {
      download_url: string;
      /** Set when the file contains a JSON transcript. */
      transcript_json?: boolean;
    };

/** Returns the text of a file. Returns undefined if the file is empty, or contains JSON that is not a transcript. */
export function readTranscriptFile(contents: string, isJson = false): string | undefined {
  const text = contents.trim();
  if (!text || !isJson) return text || undefined;
  try {
    return renderTranscriptJson(text) || undefined;
  } catch {
    return undefined;
  }
}

/** Returns undefined if the file is empty or contains no text. */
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
