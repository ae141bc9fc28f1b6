import { renderTranscriptJson } from '#moments/renderTranscriptJson.ts';
import { plainHttpClient } from '#transport/http/clients.ts';

/** The text of a transcript or live summary: in the reply itself, or at an address. */
export type TextArtifact = { text: string } | { download_url: string; transcript_json?: boolean };

export const ARTIFACT_DOWNLOAD_FAILED: unique symbol = Symbol('artifact download failed');

type FetchedText = string | null | typeof ARTIFACT_DOWNLOAD_FAILED;

async function download(url: string): Promise<string | typeof ARTIFACT_DOWNLOAD_FAILED> {
  try {
    const answer = await plainHttpClient.get<string>(url, { responseType: 'text' });
    return answer.data.trim();
  } catch {
    return ARTIFACT_DOWNLOAD_FAILED;
  }
}

/** Null when there is no text. A failed download is a result of its own, so that the user can be told. */
export async function fetchArtifactText(
  artifact: TextArtifact | null | undefined,
): Promise<FetchedText> {
  if (!artifact) return null;
  if ('text' in artifact) return artifact.text;
  const text = await download(artifact.download_url);
  if (text === ARTIFACT_DOWNLOAD_FAILED) return text;
  if (!text || !artifact.transcript_json) return text || null;
  try {
    return renderTranscriptJson(text) || null;
  } catch {
    return null;
  }
}

/** The same where a failed download counts as no text. */
export async function resolveArtifactText(
  artifact: TextArtifact | null | undefined,
): Promise<string | null> {
  const text = await fetchArtifactText(artifact);
  return text === ARTIFACT_DOWNLOAD_FAILED ? null : text;
}
