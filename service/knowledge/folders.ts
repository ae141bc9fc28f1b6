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
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { changeMoment } from '../moments/changeMoment.ts';

/** The folders in which moments are filed as knowledge. */
export const folders: Family = ({ state, shelves }) => {
  const filedIn = (uid: number, folderId: bigint) =>
    shelves.moments
      .with({ moment: { knowledge: { folderId } } })
      .flatMap((found) => (found.uid === uid ? found.item : []));

  function list({ uid }: Asked) {
    const counted = shelves.folders
      .of(uid)
      .map((folder) => ({ ...folder, momentCount: BigInt(filedIn(uid, folder.id).length) }));
    return reply(ListKnowledgeFoldersResponseSchema, { folders: counted });
  }

  function add(asked: Asked) {
    const { name } = read(CreateKnowledgeFolderRequestSchema, asked);
    const id = BigInt(state.nextId('knowledge_folder'));
    const now = timestampNow();
    const folder = create(KnowledgeFolderSchema, { id, name, createdAt: now, updatedAt: now });
    shelves.folders.put(asked.uid, id, folder);
    return reply(CreateKnowledgeFolderResponseSchema, { folder });
  }

  function rename(asked: Asked) {
    const { name } = read(RenameKnowledgeFolderRequestSchema, asked);
    const current = shelves.folders.get(asked.uid, asked.params.id!);
    const folder = { ...current, name, updatedAt: timestampNow() };
    shelves.folders.put(asked.uid, folder.id, folder);
    for (const { moment } of filedIn(asked.uid, folder.id)) {
      const knowledge = { ...moment!.knowledge!, folderName: name };
      changeMoment(shelves, asked.uid, moment!.id, { knowledge });
    }
    return reply(RenameKnowledgeFolderResponseSchema, { folder });
  }

  /** The moments of a deleted folder stay knowledge, in no folder. */
  function remove({ uid, params }: Asked) {
    const { id } = shelves.folders.get(uid, params.id!);
    for (const { moment } of filedIn(uid, id)) {
      const knowledge = { ...moment!.knowledge!, folderId: 0n, folderName: '' };
      changeMoment(shelves, uid, moment!.id, { knowledge });
    }
    shelves.folders.delete(uid, id);
    return { body: {} };
  }

  function removeMoment({ uid, params }: Asked) {
    changeMoment(shelves, uid, params.id!, { knowledge: undefined });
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
