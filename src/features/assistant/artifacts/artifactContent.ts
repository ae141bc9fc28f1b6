import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';

/** A file that the assistant made, as it is at one revision. */
export interface ArtifactContent {
  artifact: ProfileChatArtifact;
  /** Absent until the service has made the file of a text that was just saved. */
  blob?: Blob;
  /** What it is made from, where that can be edited. */
  source?: string;
  /** What can be read of it. */
  text?: string;
}

const isText = ({ media_type }: ProfileChatArtifact): boolean =>
  /^text\/|markdown/.test(media_type);

export async function loadArtifactContent(
  artifactId: string,
  revision?: number,
): Promise<ArtifactContent> {
  const found = await chatArtifactsApi.getProfileChatArtifact(artifactId, revision);
  const source = found.source ?? undefined;
  const text = source ?? (isText(found.artifact) ? await found.blob.text() : undefined);
  return { artifact: found.artifact, blob: found.blob, source, text };
}
