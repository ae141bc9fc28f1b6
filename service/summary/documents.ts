import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  TemplateOrigin,
  type SummarizeDocument,
  type SummarizeTemplate,
} from '#schema/agent/summary/v1/document_pb.ts';
import {
  DeleteDocumentTemplateRequestSchema,
  GetSummaryDocumentRequestSchema,
  GetSummaryDocumentResponseSchema,
  SummaryTaskPatchSchema,
  UpdateDocumentTemplateRequestSchema,
  UpdateDocumentTemplateResponseSchema,
  UpdateSummaryTaskRequestSchema,
  UpdateSummaryTaskResponseSchema,
} from '#schema/agent/summary/v1/document_requests_pb.ts';
import type { TodoTask } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { messageTypeInfo } from '#schema/runtime.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { expectRevision } from '../ground/etags.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';

const notFound = (what: string) =>
  new Refusal(404, 'SUMMARY_DOCUMENT_PART_NOT_FOUND', `The document has no such ${what}`);

/** The summaries, and what their readers change in them. */
export const documents: Family = ({ shelves }) => {
  const runOf = (uid: number, documentId: string) =>
    shelves.runs.of(uid).find((run) => run.documentId === documentId)!;

  /** The document that a change was made against; a newer one refuses it. */
  function expected({ uid, params }: Asked, revision: bigint) {
    const document = shelves.documents.get(uid, params.document!);
    expectRevision(document, revision, 'SUMMARY_DOCUMENT_CONFLICT');
    return document;
  }

  /** Stores the document with other sections as its next revision. */
  function store(uid: number, document: SummarizeDocument, templates: SummarizeTemplate[]) {
    const revision = document.revision + 1n;
    const changed = { ...document, templates, revision, updatedAt: timestampNow() };
    shelves.documents.put(uid, document.documentId, changed);
    const run = runOf(uid, document.documentId);
    shelves.runs.put(uid, run.runId, { ...run, documentRevision: revision });
    return { documentRevision: revision };
  }

  function get(asked: Asked) {
    const { includeSpeakerMap } = read(GetSummaryDocumentRequestSchema, asked);
    const document = shelves.documents.get(asked.uid, asked.params.document!);
    const { runId } = runOf(asked.uid, document.documentId);
    return reply(GetSummaryDocumentResponseSchema, {
      document,
      etag: String(document.revision),
      speakerMap: includeSpeakerMap ? shelves.speakerMaps.get(asked.uid, runId) : undefined,
    });
  }

  function replaceSection(asked: Asked) {
    const request = read(UpdateDocumentTemplateRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    const { templates } = document;
    const place = templates.findIndex((each) => each.templateId === asked.params.template);
    if (place < 0 || !request.template) throw notFound('section');
    const template = {
      ...request.template,
      templateId: asked.params.template!,
      revision: templates[place]!.revision + 1n,
      origin: TemplateOrigin.USER_EDITED,
      lastEditedAt: timestampNow(),
    };
    const others = templates.toSpliced(place, 1);
    const position = request.position ?? place;
    const delta = store(asked.uid, document, others.toSpliced(position, 0, template));
    const etag = String(delta.documentRevision);
    return reply(UpdateDocumentTemplateResponseSchema, { template, delta, etag });
  }

  function deleteSection(asked: Asked) {
    const request = read(DeleteDocumentTemplateRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    const others = document.templates.filter((each) => each.templateId !== asked.params.template);
    store(asked.uid, document, others);
    return { body: {} };
  }

  function changeTask(asked: Asked) {
    const request = read(UpdateSummaryTaskRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    const section = document.templates.find((each) => each.templateId === asked.params.template);
    if (section?.template.case !== 'todoTemplate') throw notFound('task list');
    const list = section.template.value;
    const current = list.tasks.find((each) => each.taskId === asked.params.task);
    if (!current) throw notFound('task');
    const paths = request.updateMask?.paths ?? [];
    const named = messageTypeInfo(SummaryTaskPatchSchema).fields.filter(({ name }) =>
      paths.includes(name),
    );
    const patch = request.patch as unknown as Record<string, unknown>;
    const changes = Object.fromEntries(named.map(({ jsonName }) => [jsonName, patch[jsonName]]));
    const task: TodoTask = { ...current, ...changes };
    const tasks = list.tasks.map((each) => (each === current ? task : each));
    const template = { case: 'todoTemplate' as const, value: { ...list, tasks } };
    const templates = document.templates.map((each) =>
      each === section ? { ...section, template } : each,
    );
    const delta = store(asked.uid, document, templates);
    const etag = String(delta.documentRevision);
    return reply(UpdateSummaryTaskResponseSchema, { task, delta, etag });
  }

  return {
    calls: [
      ['GET', '/summary/documents/{document}', 'user', get],
      ['PUT', '/summary/documents/{document}/templates/{template}', 'user', replaceSection],
      ['DELETE', '/summary/documents/{document}/templates/{template}', 'user', deleteSection],
      [
        'PATCH',
        '/summary/documents/{document}/templates/{template}/tasks/{task}',
        'user',
        changeTask,
      ],
    ],
  };
};
