/*
 * Stores Markdown documents with their version history and serves the routes that read, edit and
 * restore them. One write touches three collections: the newest metadata, the list of versions,
 * and the text under a key made of id and revision. Edits and restores both end in
 * `writeArtifact`, which adds a revision and leaves older texts in place. Their handlers first
 * load the artifact for the caller, then check the base revision, and only then write.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  GetProfileChatArtifactRequestSchema,
  GetProfileChatArtifactResponseSchema,
  ListProfileChatArtifactVersionsResponseSchema,
  ProfileChatArtifactSchema,
  ProfileChatArtifactSourceFormat,
  RestoreProfileChatArtifactVersionRequestSchema,
  RestoreProfileChatArtifactVersionResponseSchema,
  UpdateProfileChatArtifactRequestSchema,
  UpdateProfileChatArtifactResponseSchema,
} from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { expectRevision } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

/** Newest version of each artifact, without its text. */
const artifactsOf = (state: State) =>
  new Collection(state, 'chat_artifact', ProfileChatArtifactSchema);
/** List of versions of each artifact, by artifact id. The newest version comes first. */
const versionsOf = (state: State) =>
  new Collection(state, 'chat_artifact_versions', ListProfileChatArtifactVersionsResponseSchema);
/** Text of each version, by artifact id and revision. */
const textsOf = (state: State) =>
  new Collection(state, 'chat_artifact_text', GetProfileChatArtifactResponseSchema);

export const findArtifact = (state: State, uid: number, id: string) =>
  artifactsOf(state).find(uid, id);

/** Returns the current text of an artifact. */
export function textOfArtifact(state: State, uid: number, id: string) {
  const revision = findArtifact(state, uid, id)?.revision;
  // For an unknown artifact the key ends in "undefined". No write makes such a key, because
  // revisions are numbers from 1 up.
  return textsOf(state).find(uid, `${id} ${revision}`)?.source;
}

/** Deletes an artifact with all its versions. */
export function deleteArtifact(state: State, uid: number, id: string) {
  artifactsOf(state).delete(uid, id);
  versionsOf(state).delete(uid, id);
  // Text keys look like "a1 3". The space ends the id, so deleting "a1" doesn't reach the texts of
  // "a12".
  textsOf(state).deleteUnder(`${id} `);
}

interface Text {
  title: string;
  source: string;
  editor: 'agent' | 'user';
}

/** Writes a new version of an artifact, or creates the artifact. */
export function writeArtifact(
  state: State,
  uid: number,
  { title, source, editor }: Text,
  artifactId: string = randomUUID(),
) {
  // Missing for a new artifact. Otherwise it supplies the last revision and the creation date,
  // which must survive the write.
  const current = findArtifact(state, uid, artifactId);
  const now = timestampNow();
  // The size is counted in UTF-8 bytes, not characters: "é" counts as 2.
  const content = Buffer.from(source);
  // The first revision is 0 + 1 = 1, and an artifact at revision 4 moves to 5. The file name loses
  // characters that file systems reject, so "Plan A/B" becomes "Plan A B.md", while the title
  // keeps them.
  const artifact = create(ProfileChatArtifactSchema, {
    artifactId,
    title,
    name: `${title.replaceAll(/[\\/:*?"<>|]/g, ' ').trim()}.md`,
    mediaType: 'text/markdown',
    sizeBytes: BigInt(content.length),
    sourceFormat: ProfileChatArtifactSourceFormat.MARKDOWN,
    revision: (current?.revision ?? 0n) + 1n,
    createdAt: current?.createdAt ?? now,
    updatedAt: now,
  });
  const { revision, sizeBytes } = artifact;
  const text = create(GetProfileChatArtifactResponseSchema, { artifact, content, source });
  // The new revision gives a new key, so this never replaces the text of an earlier version.
  // Restoring depends on that.
  textsOf(state).put(uid, `${artifactId} ${revision}`, text);
  const earlier = versionsOf(state).find(uid, artifactId)?.versions ?? [];
  // Putting the new entry in front keeps the list ordered from newest to oldest without sorting.
  const versions = [{ revision, title, sizeBytes, editor, createdAt: now }, ...earlier];
  const list = create(ListProfileChatArtifactVersionsResponseSchema, { versions });
  versionsOf(state).put(uid, artifactId, list);
  return artifactsOf(state).put(uid, artifactId, artifact);
}

/** Handles requests to read, edit and restore artifacts. */
export const artifacts: Controller = ({ state }) => {
  const collection = artifactsOf(state);
  const textOf = (uid: number, id: string, revision: bigint) =>
    textsOf(state).get(uid, `${id} ${revision}`);

  function get(call: ApiRequest) {
    const { revision } = read(GetProfileChatArtifactRequestSchema, call);
    const { artifactId, revision: newest } = collection.get(call.uid, call.params.id!);
    // A revision of 0, which is also what an unset number reads as, selects the newest text.
    const text = textOf(call.uid, artifactId, revision || newest);
    return reply(GetProfileChatArtifactResponseSchema, text);
  }

  function update(call: ApiRequest) {
    const { baseRevision, source, title } = read(UpdateProfileChatArtifactRequestSchema, call);
    const current = collection.get(call.uid, call.params.id!);
    // `writeArtifact` builds on whatever revision is stored and compares nothing itself. Without
    // this check, an edit based on revision 3 would silently supersede revision 4.
    expectRevision(current, baseRevision, 'CHAT_ARTIFACT_REVISION_MISMATCH');
    // An empty title keeps the current one. The source has no such fallback and is written as
    // sent.
    const text = { title: title || current.title, source, editor: 'user' as const };
    const artifact = writeArtifact(state, call.uid, text, current.artifactId);
    return reply(UpdateProfileChatArtifactResponseSchema, { artifact });
  }

  function restore(call: ApiRequest) {
    const { baseRevision } = read(RestoreProfileChatArtifactVersionRequestSchema, call);
    const current = collection.get(call.uid, call.params.id!);
    expectRevision(current, baseRevision, 'CHAT_ARTIFACT_REVISION_MISMATCH');
    // The path gives the revision as text. Converting it to a number makes "03" find the key that
    // ends in "3".
    const revision = textOf(call.uid, current.artifactId, BigInt(call.params.revision!));
    // The title is restored along with the text. Restoring revision 2 of an artifact at revision 5
    // creates revision 6, and 3 to 5 stay in the list. The user counts as its editor, even if the
    // agent wrote revision 2.
    const text = {
      title: revision.artifact!.title,
      source: revision.source,
      editor: 'user' as const,
    };
    const artifact = writeArtifact(state, call.uid, text, current.artifactId);
    return reply(RestoreProfileChatArtifactVersionResponseSchema, { artifact });
  }

  const versions = ({ uid, params }: ApiRequest) =>
    reply(ListProfileChatArtifactVersionsResponseSchema, versionsOf(state).get(uid, params.id!));

  return {
    calls: [
      ['GET', '/profile/chat/artifacts/{id}', 'user', get],
      ['PATCH', '/profile/chat/artifacts/{id}', 'user', update],
      ['GET', '/profile/chat/artifacts/{id}/versions', 'user', versions],
      ['POST', '/profile/chat/artifacts/{id}/versions/{revision}:restore', 'user', restore],
    ],
  };
};
