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
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { expectRevision } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import { HttpError } from '../core/httpError.ts';
import { withBeginning } from '../moments/beginning.ts';
import { changeMoment } from '../moments/changeMoment.ts';
import { momentOfDocument } from '../moments/momentOf.ts';
import { asOwner } from '../projects/momentAccess.ts';
import { documentKeys, translationKey } from './results.ts';
import { sectionItems } from './sectionItems.ts';
import { firstLine } from './summarize.ts';

const notFound = (what: string) =>
  new HttpError(404, 'SUMMARY_DOCUMENT_PART_NOT_FOUND', `The document has no such ${what}`);

/**
 * Returns the introduction of a moment after its summary was changed. If the introduction is a line of the summary, it
 * changes with that line.
 */
function introductionAfter(
  introduction: string,
  before: SummarizeTemplate[],
  now: SummarizeTemplate[],
): string {
  const [old, next] = [before, now].map((sections) =>
    sections.flatMap(sectionItems).map(({ text }) => firstLine(text)),
  );
  const position = old!.indexOf(introduction);
  if (position < 0 || next!.includes(introduction)) return introduction;
  return next![old!.length === next!.length ? position : 0] ?? '';
}

/** Handles requests for summaries, and for the changes that readers make in them. */
export const documents: Controller = (context) => {
  const { state, collections, processor } = context;
  const runOf = (uid: number, documentId: string) =>
    collections.runs.with({ documentId }).find((found) => found.uid === uid)!.item;

  /** Whether the owner has requested a new summary, which will replace this one with all its changes. */
  function isWrittenAnew(documentId: string) {
    const moment = momentOfDocument(context, documentId);
    const progress = moment && processor.progressOf(moment.id);
    return progress?.events.some(({ regenerating }) => regenerating) ?? false;
  }

  /** Returns the document that the user wants to change. Throws if it has changed since the client read it. */
  function expected({ uid, params }: ApiRequest, revision: bigint) {
    const document = collections.documents.get(uid, params.document!);
    if (isWrittenAnew(document.documentId))
      throw new HttpError(409, 'SUMMARY_DOCUMENT_CONFLICT', 'A new summary is being written');
    expectRevision(document, revision, 'SUMMARY_DOCUMENT_CONFLICT');
    return document;
  }

  /** Returns the current version of a section, with the revision of its document. */
  function sectionNow({ uid, params }: ApiRequest, language = '') {
    const document = collections.documents.get(uid, params.document!);
    const translated = collections.documents.find(uid, translationKey(params.document!, language));
    const { templates } = translated ?? document;
    const template = templates.find((each) => each.templateId === params.template);
    const { revision } = document;
    return { template, delta: { documentRevision: revision }, etag: String(revision) };
  }

  function readSection(call: ApiRequest) {
    const { language } = read(UpdateDocumentTemplateRequestSchema, call);
    return reply(UpdateDocumentTemplateResponseSchema, sectionNow(call, language));
  }

  function readTask(call: ApiRequest) {
    const { template: section, ...about } = sectionNow(call);
    const tasks = section?.template.case === 'todoTemplate' ? section.template.value.tasks : [];
    const task = tasks.find(({ taskId }) => taskId === call.params.task);
    return reply(UpdateSummaryTaskResponseSchema, { task, ...about });
  }

  /**
   * Stores the next revision of a document in all its languages. `change` receives the current sections in each
   * language.
   */
  function store(
    uid: number,
    document: SummarizeDocument,
    change: (sections: SummarizeTemplate[], language: string) => SummarizeTemplate[],
  ) {
    const { documentId } = document;
    const revision = document.revision + 1n;
    const run = runOf(uid, documentId);
    const moment = momentOfDocument(context, documentId);
    state.transact(() => {
      for (const key of documentKeys(run)) {
        const written = collections.documents.find(uid, key);
        if (!written) continue;
        const templates = change(written.templates, written.language);
        const updatedAt = timestampNow();
        collections.documents.put(uid, key, { ...written, templates, revision, updatedAt });
      }
      collections.runs.put(uid, run.runId, { ...run, documentRevision: revision });
      if (!moment) return;
      const { templates: now } = collections.documents.get(uid, documentId);
      const introduction = introductionAfter(moment.summary, document.templates, now);
      // Change the moment even if its texts stay the same, so that the search reads the summary again.
      changeMoment(
        collections,
        uid,
        moment.id,
        withBeginning(moment, introduction || moment.title),
      );
    });
  }

  function get(call: ApiRequest) {
    const { includeSpeakerMap, languages } = read(GetSummaryDocumentRequestSchema, call);
    const moment = momentOfDocument(context, call.params.document!);
    const { uid } = moment ? asOwner(context, call, String(moment.id)) : call;
    const document = collections.documents.get(uid, call.params.document!);
    const { runId, documentId } = runOf(uid, document.documentId);
    return reply(GetSummaryDocumentResponseSchema, {
      document,
      documents: languages.flatMap(
        (language) => collections.documents.find(uid, translationKey(documentId, language)) ?? [],
      ),
      etag: String(document.revision),
      speakerMap: includeSpeakerMap ? collections.speakerMaps.get(uid, runId) : undefined,
    });
  }

  function replaceSection(call: ApiRequest) {
    const request = read(UpdateDocumentTemplateRequestSchema, call);
    const document = expected(call, request.expectedDocumentRevision);
    const language = request.language || document.language;
    const index = document.templates.findIndex((each) => each.templateId === call.params.template);
    if (index < 0 || !request.template) throw notFound('section');
    const template = {
      ...request.template,
      templateId: call.params.template!,
      revision: document.templates[index]!.revision + 1n,
      origin: TemplateOrigin.USER_EDITED,
      needsReview: false,
      lastEditedAt: timestampNow(),
    };
    // A correction in one language makes a review necessary in the others, unless it is itself the result of a review.
    const isCorrection = !sectionNow(call, language).template?.needsReview;
    store(call.uid, document, (sections, written) => {
      const other = sections[index]!;
      const needsReview = other.needsReview || isCorrection;
      const section = written === language ? template : { ...other, needsReview };
      return sections.toSpliced(index, 1).toSpliced(request.position ?? index, 0, section);
    });
    return readSection(call);
  }

  function deleteSection(call: ApiRequest) {
    const request = read(DeleteDocumentTemplateRequestSchema, call);
    const document = expected(call, request.expectedDocumentRevision);
    store(call.uid, document, (sections) =>
      sections.filter((each) => each.templateId !== call.params.template),
    );
    return { body: {} };
  }

  function changeTask(call: ApiRequest) {
    const request = read(UpdateSummaryTaskRequestSchema, call);
    const document = expected(call, request.expectedDocumentRevision);
    const section = document.templates.find((each) => each.templateId === call.params.template);
    if (section?.template.case !== 'todoTemplate') throw notFound('task list');
    const current = section.template.value.tasks.find((each) => each.taskId === call.params.task);
    if (!current) throw notFound('task');
    const paths = request.updateMask?.paths ?? [];
    const named = messageTypeInfo(SummaryTaskPatchSchema).fields.filter(({ name }) =>
      paths.includes(name),
    );
    const patch = request.patch as unknown as Record<string, unknown>;
    const changes = Object.fromEntries(named.map(({ jsonName }) => [jsonName, patch[jsonName]]));
    const changed = (task: TodoTask): TodoTask =>
      task.taskId === current.taskId ? { ...task, ...changes } : task;
    store(call.uid, document, (sections) =>
      sections.map((each) => {
        const { template } = each;
        if (each.templateId !== section.templateId || template.case !== 'todoTemplate') return each;
        const value = { ...template.value, tasks: template.value.tasks.map(changed) };
        return { ...each, template: { case: 'todoTemplate', value } };
      }),
    );
    return readTask(call);
  }

  return {
    calls: [
      ['GET', '/summary/documents/{document}', 'user', get],
      [
        'PUT',
        '/summary/documents/{document}/templates/{template}',
        'editor',
        replaceSection,
        readSection,
      ],
      ['DELETE', '/summary/documents/{document}/templates/{template}', 'editor', deleteSection],
      [
        'PATCH',
        '/summary/documents/{document}/templates/{template}/tasks/{task}',
        'editor',
        changeTask,
        readTask,
      ],
    ],
  };
};
