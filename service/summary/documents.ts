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
import { asReader, momentOfDocument } from '../projects/moments.ts';
import { translationKey } from './results.ts';

const notFound = (what: string) =>
  new Refusal(404, 'SUMMARY_DOCUMENT_PART_NOT_FOUND', `The document has no such ${what}`);

/** The summaries, and what their readers change in them. */
export const documents: Family = (ground) => {
  const { shelves } = ground;
  const runOf = (uid: number, documentId: string) =>
    shelves.runs.with({ documentId }).find((found) => found.uid === uid)!.item;

  /** The document that a change was made against; a newer one refuses it. */
  function expected({ uid, params }: Asked, revision: bigint) {
    const document = shelves.documents.get(uid, params.document!);
    expectRevision(document, revision, 'SUMMARY_DOCUMENT_CONFLICT');
    return document;
  }

  /** Stores the document as its next revision, in each of its languages with the sections that it has there now. */
  function store(
    uid: number,
    document: SummarizeDocument,
    change: (sections: SummarizeTemplate[], language: string) => SummarizeTemplate[],
  ) {
    const { documentId } = document;
    const revision = document.revision + 1n;
    const run = runOf(uid, documentId);
    for (const language of ['', ...run.outputLanguages]) {
      const key = language ? translationKey(documentId, language) : documentId;
      const written = shelves.documents.find(uid, key);
      if (!written) continue;
      const templates = change(written.templates, written.language);
      shelves.documents.put(uid, key, {
        ...written,
        templates,
        revision,
        updatedAt: timestampNow(),
      });
    }
    shelves.runs.put(uid, run.runId, { ...run, documentRevision: revision });
    return { documentRevision: revision };
  }

  function get(asked: Asked) {
    const { includeSpeakerMap, languages } = read(GetSummaryDocumentRequestSchema, asked);
    const moment = momentOfDocument(ground, asked.params.document!);
    const { uid } = moment ? asReader(ground, asked, String(moment.id)) : asked;
    const document = shelves.documents.get(uid, asked.params.document!);
    const { runId, documentId } = runOf(uid, document.documentId);
    return reply(GetSummaryDocumentResponseSchema, {
      document,
      documents: languages.flatMap(
        (language) => shelves.documents.find(uid, translationKey(documentId, language)) ?? [],
      ),
      etag: String(document.revision),
      speakerMap: includeSpeakerMap ? shelves.speakerMaps.get(uid, runId) : undefined,
    });
  }

  function replaceSection(asked: Asked) {
    const request = read(UpdateDocumentTemplateRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    const language = request.language || document.language;
    const place = document.templates.findIndex((each) => each.templateId === asked.params.template);
    if (place < 0 || !request.template) throw notFound('section');
    const template = {
      ...request.template,
      templateId: asked.params.template!,
      revision: document.templates[place]!.revision + 1n,
      origin: TemplateOrigin.USER_EDITED,
      lastEditedAt: timestampNow(),
    };
    const delta = store(asked.uid, document, (sections, written) => {
      const section = written === language ? template : sections[place]!;
      return sections.toSpliced(place, 1).toSpliced(request.position ?? place, 0, section);
    });
    const etag = String(delta.documentRevision);
    return reply(UpdateDocumentTemplateResponseSchema, { template, delta, etag });
  }

  function deleteSection(asked: Asked) {
    const request = read(DeleteDocumentTemplateRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    store(asked.uid, document, (sections) =>
      sections.filter((each) => each.templateId !== asked.params.template),
    );
    return { body: {} };
  }

  function changeTask(asked: Asked) {
    const request = read(UpdateSummaryTaskRequestSchema, asked);
    const document = expected(asked, request.expectedDocumentRevision);
    const section = document.templates.find((each) => each.templateId === asked.params.template);
    if (section?.template.case !== 'todoTemplate') throw notFound('task list');
    const current = section.template.value.tasks.find((each) => each.taskId === asked.params.task);
    if (!current) throw notFound('task');
    const paths = request.updateMask?.paths ?? [];
    const named = messageTypeInfo(SummaryTaskPatchSchema).fields.filter(({ name }) =>
      paths.includes(name),
    );
    const patch = request.patch as unknown as Record<string, unknown>;
    const changes = Object.fromEntries(named.map(({ jsonName }) => [jsonName, patch[jsonName]]));
    const changed = (task: TodoTask): TodoTask =>
      task.taskId === current.taskId ? { ...task, ...changes } : task;
    const delta = store(asked.uid, document, (sections) =>
      sections.map((each) => {
        const { template } = each;
        if (each.templateId !== section.templateId || template.case !== 'todoTemplate') return each;
        const value = { ...template.value, tasks: template.value.tasks.map(changed) };
        return { ...each, template: { case: 'todoTemplate', value } };
      }),
    );
    const etag = String(delta.documentRevision);
    return reply(UpdateSummaryTaskResponseSchema, { task: changed(current), delta, etag });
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
