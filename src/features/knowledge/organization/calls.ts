/*
 * Sends the requests for knowledge entries and translates between the schema's messages and the
 * plain records of the views. Drafts pass through `draftMembers` on their way out, and entries in
 * replies pass through `mapKnowledgeEntry`, which rejects incomplete ones. Creating carries an
 * idempotency key and updating carries an etag, which lets the service tell repetitions and
 * outdated edits from new ones.
 */
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  CreateKnowledgeRequestSchema,
  CreateKnowledgeResponseSchema,
  GetKnowledgeResponseSchema,
  type KnowledgeEntry,
  KnowledgeSourceType as SourceTypeEnum,
  KnowledgeVisibility as VisibilityEnum,
  ListKnowledgeResponseSchema,
  UpdateKnowledgeRequestSchema,
  UpdateKnowledgeResponseSchema,
} from '#schema/vorlane/enterprise/v1/knowledge_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { sendEdit } from '#transport/calls/sendEdit.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';

/**
 * Derived from the schema's enum, so that the words follow it when it changes.
 */
export type KnowledgeSourceType = WordOf<typeof SourceTypeEnum>;
export type KnowledgeVisibility = WordOf<typeof VisibilityEnum>;

/** The fields of an entry that users can edit. */
export interface KnowledgeDraft {
  title: string;
  content: string;
  source_type: KnowledgeSourceType;
  /**
   * Must be a web address for the type 'link'. For the other types `knowledgeDraftError` accepts
   * any text, or none.
   */
  source_uri?: string;
  visibility: KnowledgeVisibility;
}

export interface KnowledgeEntryRecord extends KnowledgeDraft {
  /**
   * The messages carry ids as `bigint`, so they are converted on reading and turned back for an
   * update.
   */
  id: number;
  organization_id: number;
  creator_user_id: number;
  created_at?: string;
  updated_at?: string;
  /** Changes with every edit of the entry. */
  etag: string;
}

const named = 'knowledge entry';

/**
 * `id` has to stay first: its `requirePart` checks the entry itself, and the `entry!` in the
 * members below relies on that. An empty `sourceUri` becomes undefined, the same form that
 * `trimmedDraft` gives to an empty address.
 */
const mapKnowledgeEntry = (entry?: KnowledgeEntry): KnowledgeEntryRecord => ({
  id: toSafeInteger(requirePart(entry, named).id, 'id'),
  organization_id: toSafeInteger(entry!.organizationId, 'organization_id'),
  creator_user_id: toSafeInteger(entry!.creatorUserId, 'creator_user_id'),
  title: entry!.title,
  content: entry!.content,
  source_type: requirePart(enumWord(SourceTypeEnum, entry!.sourceType), named),
  source_uri: entry!.sourceUri || undefined,
  visibility: requirePart(enumWord(VisibilityEnum, entry!.visibility), named),
  created_at: timestampToIso(entry!.createdAt),
  updated_at: timestampToIso(entry!.updatedAt),
  etag: entry!.etag,
});

/**
 * Getting, creating and updating all reply with the entry in the member `entry`.
 */
const readEntry = ({ entry }: { entry?: KnowledgeEntry }) => mapKnowledgeEntry(entry);

const draftMembers = ({ title, content, ...draft }: KnowledgeDraft) => ({
  title,
  content,
  sourceType: enumValue(SourceTypeEnum, draft.source_type),
  sourceUri: draft.source_uri,
  visibility: enumValue(VisibilityEnum, draft.visibility),
});

interface ListOptions {
  query?: string;
  offset?: number;
  limit?: number;
}

export const listKnowledge = ({ query = '', offset = 0, limit = 50 }: ListOptions = {}) =>
  apiCall('GET', '/enterprise/knowledge', {
    // A list of pairs also sends an empty `query`, which an object would leave out.
    query: [
      ['query', query],
      ['page.offset', String(offset)],
      ['page.limit', String(limit)],
    ],
    reply: ListKnowledgeResponseSchema,
    // Without page information the total is the number of entries received, so a first part then
    // counts as the whole list.
    read: ({ entries, pageInfo }) => ({
      items: entries.map(mapKnowledgeEntry),
      total: pageInfo?.total ?? entries.length,
    }),
  });

export const getKnowledge = (entryId: number) =>
  apiCall('GET', `/enterprise/knowledge/${entryId}`, {
    reply: GetKnowledgeResponseSchema,
    read: readEntry,
  });

/**
 * The wrapper supplies `key`, so callers pass only the draft. Repeating a create after a lost
 * response gives one entry, while the same draft sent after a success gives another.
 */
export const createKnowledge = withIdempotencyKey(({ key }, draft: KnowledgeDraft) =>
  apiCall('POST', '/enterprise/knowledge', {
    body: messageBody(CreateKnowledgeRequestSchema, {
      ...draftMembers(draft),
      idempotency: { key },
    }),
    reply: CreateKnowledgeResponseSchema,
    read: readEntry,
  }),
);

/**
 * `expectedEtag` belongs to the version that the user started from. If somebody has changed the
 * entry since, the edit fails instead of overwriting that change.
 */
export const updateKnowledge = (entryId: number, draft: KnowledgeDraft, expectedEtag: string) =>
  sendEdit({
    wanted: draft,
    bodyOf: (entry) =>
      messageBody(UpdateKnowledgeRequestSchema, {
        ...draftMembers(entry),
        id: BigInt(entryId),
        expectedEtag,
      }),
    send: (body) =>
      apiCall('PUT', `/enterprise/knowledge/${entryId}`, {
        body,
        reply: UpdateKnowledgeResponseSchema,
        read: readEntry,
      }),
    // Lets `sendEdit` look at the stored entry. After a lost response, an outdated etag alone
    // doesn't tell whether this edit or another one changed the entry.
    read: () => getKnowledge(entryId),
  });

export const deleteKnowledge = (entryId: number) =>
  apiCall('DELETE', `/enterprise/knowledge/${entryId}`);
