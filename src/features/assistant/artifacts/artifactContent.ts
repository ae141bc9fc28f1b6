import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';

/** One revision of a file that the assistant has written. */
export interface ArtifactContent {
  artifact: ProfileChatArtifact;
  /** The file itself. Undefined while the service generates the file from a newly saved text. */
  blob?: Blob;
  /** The text from which the file is generated. Undefined if the file can't be edited. */
  source?: string;
  /** The text to show. Undefined for files without readable text. */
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
