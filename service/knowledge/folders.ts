/*
 * Lets users list, add, rename and delete folders, and take moments out of their knowledge. A
 * moment stores both the id and the name of its folder, so renaming or deleting a folder also
 * rewrites its moments, through `filedIn` and `file`. The number of moments is not kept in the
 * folder but counted for each list.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateKnowledgeFolderRequestSchema,
  CreateKnowledgeFolderResponseSchema,
  KnowledgeFolderSchema,
  ListKnowledgeFoldersResponseSchema,
  RenameKnowledgeFolderRequestSchema,
  RenameKnowledgeFolderResponseSchema,
} from '#schema/vorlane/moment/v1/knowledge_pb.ts';
import type { MomentKnowledge } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { changeMoment } from '../moments/changeMoment.ts';

/** Handles requests for the folders in which users keep moments as knowledge. */
export const folders: Controller = ({ state, collections }) => {
  // The search by folder id covers the moments of all users, so the owner is checked afterwards.
  // `flatMap` drops the moments of others and unwraps the rest in one step.
  const filedIn = (uid: number, folderId: bigint) =>
    collections.moments
      .with({ moment: { knowledge: { folderId } } })
      .flatMap((found) => (found.uid === uid ? found.item : []));

  /** Changes the folder id or folder name that is stored in each moment of a folder. */
  function file(uid: number, folderId: bigint, placement: Partial<MomentKnowledge>) {
    for (const { moment } of filedIn(uid, folderId))
      changeMoment(collections, uid, moment!.id, {
        knowledge: { ...moment!.knowledge!, ...placement },
      });
  }

  function list({ uid }: ApiRequest) {
    const counted = collections.folders
      .of(uid)
      .map((folder) => ({ ...folder, momentCount: BigInt(filedIn(uid, folder.id).length) }));
    return reply(ListKnowledgeFoldersResponseSchema, { folders: counted });
  }

  function add(call: ApiRequest) {
    const { name } = read(CreateKnowledgeFolderRequestSchema, call);
    const id = BigInt(state.nextId('knowledge_folder'));
    const now = timestampNow();
    const folder = create(KnowledgeFolderSchema, { id, name, createdAt: now, updatedAt: now });
    collections.folders.put(call.uid, id, folder);
    return reply(CreateKnowledgeFolderResponseSchema, { folder });
  }

  function rename(call: ApiRequest) {
    const { name } = read(RenameKnowledgeFolderRequestSchema, call);
    const current = collections.folders.get(call.uid, call.params.id!);
    const folder = { ...current, name, updatedAt: timestampNow() };
    // The name is stored in the folder and again in each of its moments. One transaction holds
    // both changes, so that they belong together.
    state.transact(() => {
      collections.folders.put(call.uid, folder.id, folder);
      file(call.uid, folder.id, { folderName: name });
    });
    return reply(RenameKnowledgeFolderResponseSchema, { folder });
  }

  /** Deletes a folder. Its moments remain in the user's knowledge, but in no folder. */
  function remove({ uid, params }: ApiRequest) {
    const { id } = collections.folders.get(uid, params.id!);
    state.transact(() => {
      // Id 0 and an empty name mean no folder. `knowledge` itself stays set, so the moments are
      // still knowledge, unlike after `removeMoment`.
      file(uid, id, { folderId: 0n, folderName: '' });
      collections.folders.delete(uid, id);
    });
    return { body: {} };
  }

  // Here the id in the path is that of a moment. The moment itself remains and only loses its
  // place in the knowledge.
  function removeMoment({ uid, params }: ApiRequest) {
    changeMoment(collections, uid, params.id!, { knowledge: undefined });
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/knowledge/folders', 'user', list],
      ['POST', '/knowledge/folders', 'user', add],
      ['PATCH', '/knowledge/folders/{id}', 'user', rename],
      ['DELETE', '/knowledge/folders/{id}', 'user', remove],
      ['DELETE', '/knowledge/moments/{id}', 'user', removeMoment],
    ],
  };
};
