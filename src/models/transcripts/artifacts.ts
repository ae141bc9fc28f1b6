import { plainHttpClient } from '#transport/calls/clients.ts';
import { readTranscriptFile, type TranscriptArtifact } from './transcriptArtifact.ts';

export const ARTIFACT_DOWNLOAD_FAILED: unique symbol = Symbol('artifact download failed');

/** Returns null if there is no text, and `ARTIFACT_DOWNLOAD_FAILED` if the download fails. */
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

/** Returns the text of a transcript, or null if there is no text or the download fails. */
export async function resolveArtifactText(
  artifact: TranscriptArtifact | null | undefined,
): Promise<string | null> {
  const text = await fetchArtifactText(artifact);
  return text === ARTIFACT_DOWNLOAD_FAILED ? null : text;
}
