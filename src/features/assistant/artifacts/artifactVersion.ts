/*
 * Turns a version message of the service into a plain record, and throws an invalid-reply error
 * when the revision, editor or creation time is unusable.
 */
import type { ProfileChatArtifactVersion as ProfileChatArtifactVersionMessage } from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

const editors = ['agent', 'user', 'import'] as const;

type Editor = (typeof editors)[number];

/**
 * The cast only satisfies the parameter type of `includes`. At run time any string is compared
 * with the list.
 */
const isEditor = (name: string): name is Editor => editors.includes(name as Editor);

/** A saved version of a file that the assistant has written. */
export interface ProfileChatArtifactVersion {
  revision: number;
  title: string;
  size_bytes: number;
  editor: Editor;
  created_at: string;
}

export function mapArtifactVersion(
  version: ProfileChatArtifactVersionMessage,
): ProfileChatArtifactVersion {
  const revision = Number(version.revision);
  // Rejects 0, negative numbers and NaN, and also values above 2^53 - 1, which may have been
  // rounded to a different revision by `Number`.
  if (!Number.isSafeInteger(revision) || revision < 1)
    throw invalidReply('artifact version revision missing');
  if (!isEditor(version.editor)) throw invalidReply(`artifact version editor ${version.editor}`);
  const created_at = timestampToIso(version.createdAt);
  if (!created_at) throw invalidReply('artifact version created_at missing');
  return {
    revision,
    title: version.title,
    size_bytes: Number(version.sizeBytes),
    editor: version.editor,
    created_at,
  };
}
