/*
 * Turns reads and changes of a summary document into HTTP calls and maps the replies back into
 * summary records. Each request is built as a schema message, sent as the query for GET and DELETE
 * and as the body for PUT and PATCH. The three changing calls carry the document revision the
 * caller expects and an idempotency key. Loading leaves the choice among the returned documents to
 * `readSummaryDocument`, while the PUT and PATCH calls map the changed part themselves and return
 * it with its `etag`.
 */
import { randomUuid } from '#base/random.ts';
import { mapSummaryTemplate } from '#models/summary/document.ts';
import type { SummaryDocument, SummaryTask } from '#models/summary/records.ts';
import { mapSummaryTask } from '#models/summary/tasks.ts';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import {
  DeleteDocumentTemplateRequestSchema,
  GetSummaryDocumentRequestSchema,
  GetSummaryDocumentResponseSchema,
  UpdateDocumentTemplateRequestSchema,
  UpdateDocumentTemplateResponseSchema,
  UpdateSummaryTaskRequestSchema,
  UpdateSummaryTaskResponseSchema,
} from '#schema/agent/summary/v1/document_requests_pb.ts';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { fromJson } from '#schema/runtime.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { canOutlivePage } from '#transport/calls/canOutlivePage.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { readSummaryDocument } from './documentReply.ts';

export interface DocumentTemplateUpdate {
  document_id: string;
  template_id: string;
  /** The changed section as JSON, in the format of `template_json`. */
  template: unknown;
  /** New position of the section. */
  position?: number;
  /**
   * Must be a whole number, because `BigInt` throws a `RangeError` for a value such as 1.5 and the
   * request is then not sent.
   */
  expected_document_revision: number;
  /** Language of a translation. Empty for the original document. */
  language?: string;
  /**
   * Returns the names by speaker id for the returned section. Called with the response, because a speaker may have been
   * renamed during the request.
   */
  speakerNames?: () => SummaryDocument['speaker_names'];
  /** If the same key is sent again, the service doesn't repeat the change. */
  idempotency_key?: string;
}

/** Changes of a task. Members that are missing stay as they are. */
export interface SummaryTaskPatch {
  assignee_user_id?: string;
  assignee_display_name?: string;
  due_at?: string;
  status?: SummaryTask['status'];
  external_task?: { provider: string; uri: string };
  needs_review?: boolean;
}

/** Loads a summary, or its translation if a language is given. */
export const getSummaryDocument = (documentId: string, language = '') =>
  apiCall('GET', path`/summary/documents/${documentId}`, {
    query: messageBody(GetSummaryDocumentRequestSchema, {
      languages: language ? [language] : [],
      includeSpeakerMap: true,
    }),
    reply: GetSummaryDocumentResponseSchema,
    // The language is needed again here, because the reply can hold several documents and the
    // reader picks the one that matches.
    read: (reply) => readSummaryDocument(reply, language),
  });

/**
 * Replaces one section and returns it as the service stored it. Without an `idempotency_key`, each
 * call gets a new random one, so a caller that wants a repeated call to count as the same change
 * must pass its own key.
 */
export async function updateDocumentTemplate(update: DocumentTemplateUpdate) {
  // Built ahead of the call, because `canOutlivePage` looks at the finished body to decide whether
  // the request is sent with `keepalive`.
  const body = messageBody(UpdateDocumentTemplateRequestSchema, {
    documentId: update.document_id,
    templateId: update.template_id,
    template: fromJson(SummarizeTemplateSchema, update.template),
    position: update.position,
    idempotency: { key: update.idempotency_key ?? randomUuid() },
    expectedDocumentRevision: BigInt(update.expected_document_revision),
    language: update.language ?? '',
  });
  // Gives an empty map if the caller passes no `speakerNames` or it returns nothing. Call it only
  // from `read`, since calling it earlier would fix the names before the response is there.
  const names = () => new Map(Object.entries(update.speakerNames?.() ?? {}));
  return apiCall(
    'PUT',
    path`/summary/documents/${update.document_id}/templates/${update.template_id}`,
    {
      body,
      keepalive: canOutlivePage(body),
      reply: UpdateDocumentTemplateResponseSchema,
      // The inner `requirePart` checks that the reply has a template at all, the outer one that
      // the mapping produced a section from it. `document_revision` stays undefined if the reply
      // has no `delta`, so callers can't rely on getting a new revision.
      read: ({ template, delta, etag }) => ({
        template: requirePart(
          mapSummaryTemplate(requirePart(template, 'summary template'), 0, names()),
          'summary template payload',
        ),
        document_revision: delta && Number(delta.documentRevision),
        etag,
      }),
    },
  );
}

/**
 * Removes one section. The message travels in the query, as this request has no body. The default
 * key is created anew for each call, so pass the same `idempotencyKey` when repeating a deletion.
 */
export const deleteDocumentTemplate = (
  documentId: string,
  templateId: string,
  expectedDocumentRevision: number,
  idempotencyKey: string = randomUuid(),
) =>
  apiCall('DELETE', path`/summary/documents/${documentId}/templates/${templateId}`, {
    query: messageBody(DeleteDocumentTemplateRequestSchema, {
      documentId,
      templateId,
      idempotency: { key: idempotencyKey },
      expectedDocumentRevision: BigInt(expectedDocumentRevision),
    }),
  });

/**
 * Changes only the members that `patch` has as keys, because those keys become the update mask.
 * For example, `{ status, due_at }` gives the paths `['status', 'due_at']`. A key that is present
 * with the value undefined is still listed, so leave out what shouldn't change. The member names
 * of `SummaryTaskPatch` are therefore part of the request and can't be renamed freely. The
 * idempotency key is random, so calling this again sends a separate change.
 */
export const updateSummaryTask = (
  documentId: string,
  templateId: string,
  taskId: string,
  patch: SummaryTaskPatch,
  expectedDocumentRevision: number,
) =>
  apiCall('PATCH', path`/summary/documents/${documentId}/templates/${templateId}/tasks/${taskId}`, {
    body: messageBody(UpdateSummaryTaskRequestSchema, {
      documentId,
      templateId,
      taskId,
      patch: {
        assigneeUserId: patch.assignee_user_id,
        assigneeDisplayName: patch.assignee_display_name,
        dueAt: dateTextToTimestamp(patch.due_at),
        status: patch.status && enumValue(TaskStatus, patch.status),
        externalTask: patch.external_task,
        needsReview: patch.needs_review,
      },
      updateMask: { paths: Object.keys(patch) },
      idempotency: { key: randomUuid() },
      expectedDocumentRevision: BigInt(expectedDocumentRevision),
    }),
    keepalive: true,
    reply: UpdateSummaryTaskResponseSchema,
    read: ({ task, etag }) => {
      const changed = requirePart(task, 'summary task');
      return { task: mapSummaryTask(changed, changed.taskId, new Map()), etag };
    },
  });
