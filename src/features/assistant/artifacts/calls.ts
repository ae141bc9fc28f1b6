/*
 * Reads, lists, restores and updates files of the assistant over HTTP, and maps the replies to the
 * app's own records. Restoring and updating send the revision that the caller started from, which
 * is how a stale edit can be told apart. Both give back only the file's record, so its content has
 * to be loaded separately.
 */
import { mapChatArtifact } from '#features/assistant/chat/records.ts';
import {
  GetProfileChatArtifactResponseSchema,
  ListProfileChatArtifactVersionsResponseSchema,
  type ProfileChatArtifact as ProfileChatArtifactMessage,
  RestoreProfileChatArtifactVersionRequestSchema,
  RestoreProfileChatArtifactVersionResponseSchema,
  UpdateProfileChatArtifactResponseSchema,
} from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import { mapArtifactVersion } from './artifactVersion.ts';

/**
 * A message field can be unset in a reply, so this is checked before mapping. `name` only serves
 * the error text.
 */
function requireArtifact(artifact: ProfileChatArtifactMessage | undefined, name: string) {
  if (!artifact) throw invalidReply(`${name} missing`);
  return mapChatArtifact(artifact);
}

/** Loads the newest revision of a file, or the given one. */
export const getProfileChatArtifact = (artifactId: string, revision?: number) =>
  apiCall('GET', path`/profile/chat/artifacts/${artifactId}`, {
    query: { revision },
    reply: GetProfileChatArtifactResponseSchema,
    read: ({ artifact: message, content, source }) => {
      const artifact = requireArtifact(message, 'profile chat artifact');
      // `||` rather than `??`, so that an empty media type is replaced too.
      const type = artifact.media_type || 'application/octet-stream';
      return {
        artifact,
        blob: new Blob([content as Uint8Array<ArrayBuffer>], { type }),
        /** The text to edit, or null if the file isn't generated from a text. */
        source: artifact.source_format ? source : null,
      };
    },
  });

/**
 * Keeps the order of the reply. One malformed version makes the whole list fail, because
 * `mapArtifactVersion` throws.
 */
export const listProfileChatArtifactVersions = (artifactId: string) =>
  apiCall('GET', path`/profile/chat/artifacts/${artifactId}/versions`, {
    reply: ListProfileChatArtifactVersionsResponseSchema,
    read: ({ versions }) => versions.map(mapArtifactVersion),
  });

/**
 * `revision` is the version to bring back, `baseRevision` the one the caller has as current. Both
 * must be whole numbers, because `BigInt` throws a RangeError on a value such as 1.5.
 */
export const restoreProfileChatArtifactVersion = (
  artifactId: string,
  revision: number,
  baseRevision: number,
) =>
  apiCall('POST', path`/profile/chat/artifacts/${artifactId}/versions/${revision}:restore`, {
    body: messageBody(RestoreProfileChatArtifactVersionRequestSchema, {
      artifactId,
      revision: BigInt(revision),
      baseRevision: BigInt(baseRevision),
    }),
    reply: RestoreProfileChatArtifactVersionResponseSchema,
    read: ({ artifact }) => requireArtifact(artifact, 'restored profile chat artifact'),
  });

/**
 * The revision travels as a string, as 64-bit integers do in Protobuf's JSON form. An empty title
 * becomes undefined, which means that the title stays.
 */
export const updateProfileChatArtifact = (
  artifactId: string,
  { base_revision, source, title }: { base_revision: number; source: string; title?: string },
) =>
  apiCall('PATCH', path`/profile/chat/artifacts/${artifactId}`, {
    body: { base_revision: String(base_revision), source, title: title || undefined },
    reply: UpdateProfileChatArtifactResponseSchema,
    read: ({ artifact }) => requireArtifact(artifact, 'updated profile chat artifact'),
  });
