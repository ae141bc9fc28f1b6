/*
 * Talks to the service about knowledge folders: it lists, creates, renames and deletes them, and
 * takes moments out of the knowledge base. Replies with folders are read through a schema and
 * converted into plain records, so callers don't handle the generated message types.
 */
import {
  CreateKnowledgeFolderResponseSchema,
  type KnowledgeFolder,
  ListKnowledgeFoldersResponseSchema,
  RenameKnowledgeFolderResponseSchema,
} from '#schema/vorlane/moment/v1/knowledge_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A folder for moments in the user's knowledge base. */
export interface KnowledgeFolderRecord {
  id: number;
  name: string;
  moment_count: number;
}

/**
 * Ids and counts pass through `toSafeInteger`, together with the field name, to become the plain
 * numbers that the record promises.
 */
const parseKnowledgeFolder = (folder: KnowledgeFolder): KnowledgeFolderRecord => ({
  id: toSafeInteger(folder.id, 'id'),
  name: folder.name,
  moment_count: toSafeInteger(folder.momentCount, 'moment_count'),
});

/**
 * Shared by creating and renaming, whose replies carry one folder. The type allows it to be
 * absent, so it is required before parsing.
 */
const readFolder = ({ folder }: { folder?: KnowledgeFolder }) =>
  parseKnowledgeFolder(requirePart(folder, 'knowledge folder'));

export const listKnowledgeFolders = () =>
  apiCall('GET', '/knowledge/folders', {
    reply: ListKnowledgeFoldersResponseSchema,
    read: ({ folders }) => folders.map(parseKnowledgeFolder),
  });

export const createKnowledgeFolder = (name: string) =>
  apiCall('POST', '/knowledge/folders', {
    body: { name },
    reply: CreateKnowledgeFolderResponseSchema,
    read: readFolder,
  });

export const renameKnowledgeFolder = (folderId: number, name: string) =>
  apiCall('PATCH', `/knowledge/folders/${folderId}`, {
    body: { name },
    reply: RenameKnowledgeFolderResponseSchema,
    read: readFolder,
  });

export const deleteKnowledgeFolder = (folderId: number) =>
  apiCall('DELETE', `/knowledge/folders/${folderId}`);

/**
 * Takes the id of a moment, not of a folder.
 */
export const removeMomentFromKnowledge = (momentId: number) =>
  apiCall('DELETE', `/knowledge/moments/${momentId}`);
