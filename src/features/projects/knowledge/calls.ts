/*
 * Lists, creates, renames and deletes knowledge folders through the service, and removes single
 * moments from the knowledge. Calls that return folders name the schema of their reply and a
 * reader, which turns the generated message into a `KnowledgeFolderRecord`. Callers therefore work
 * with the records and don't depend on the generated types.
 */
import {
  CreateKnowledgeFolderResponseSchema,
  type KnowledgeFolder,
  ListKnowledgeFoldersResponseSchema,
  RenameKnowledgeFolderResponseSchema,
} from '#schema/vorlane/moment/v1/knowledge_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A folder in which moments are filed as knowledge. */
export interface KnowledgeFolderRecord {
  id: number;
  name: string;
  moment_count: number;
}

/**
 * The id and the count pass through `toSafeInteger` because the record holds plain numbers, which
 * are exact only up to 2^53 - 1.
 */
const parseKnowledgeFolder = (folder: KnowledgeFolder): KnowledgeFolderRecord => ({
  id: toSafeInteger(folder.id, 'id'),
  name: folder.name,
  moment_count: toSafeInteger(folder.momentCount, 'moment_count'),
});

/**
 * Shared by creating and renaming, whose replies wrap a single folder. The field is optional in
 * the message, so `requirePart` comes before the parsing.
 */
const readFolder = ({ folder }: { folder?: KnowledgeFolder }) =>
  parseKnowledgeFolder(requirePart(folder, 'knowledge folder'));

export const knowledgeFoldersApi = {
  listKnowledgeFolders: () =>
    apiCall('GET', '/knowledge/folders', {
      reply: ListKnowledgeFoldersResponseSchema,
      read: ({ folders }) => folders.map(parseKnowledgeFolder),
    }),

  createKnowledgeFolder: (name: string) =>
    apiCall('POST', '/knowledge/folders', {
      body: { name },
      reply: CreateKnowledgeFolderResponseSchema,
      read: readFolder,
    }),

  renameKnowledgeFolder: (folderId: number, name: string) =>
    apiCall('PATCH', `/knowledge/folders/${folderId}`, {
      body: { name },
      reply: RenameKnowledgeFolderResponseSchema,
      read: readFolder,
    }),

  deleteKnowledgeFolder: (folderId: number) => apiCall('DELETE', `/knowledge/folders/${folderId}`),

  // Takes the id of the moment alone; the folder in which it is filed isn't part of the request.
  removeMomentFromKnowledge: (momentId: number) =>
    apiCall('DELETE', `/knowledge/moments/${momentId}`),
};
