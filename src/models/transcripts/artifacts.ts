import { readTranscriptFile, type TranscriptArtifact } from './transcriptArtifact.ts';
import { plainHttpClient } from '#transport/calls/clients.ts';

export const ARTIFACT_DOWNLOAD_FAILED: unique symbol = Symbol('artifact download failed');

/** Null when there is no text. A failed download is a result of its own, so that the user can be told. */
export async function fetchArtifactText(
  artifact: TranscriptArtifact | null | undefined,
): Promise<string | null | typeof ARTIFACT_DOWNLOAD_FAILED> {
  if (!artifact) return null;
  if ('text' in artifact) return artifact.text;
  try {
    const { data } = await plainHttpClient.get<string>(artifact.download_url, {
      responseType: 'text',
    });
    return readTranscriptFile(data, artifact.transcript_json) ?? null;
  } catch {
    return ARTIFACT_DOWNLOAD_FAILED;
  }
}

/** The text of a transcript; a failed download counts as none. */
export async function resolveArtifactText(
  artifact: TranscriptArtifact | null | undefined,
): Promise<string | null> {
  const text = await fetchArtifactText(artifact);
  return text === ARTIFACT_DOWNLOAD_FAILED ? null : text;
}
