/*
 * Answers requests that read a summary document, replace or delete one of its sections, or change
 * one task. Each change first passes `getUnchanged`, then hands `saveRevision` a function that
 * turns the old list of sections into the new one. Whatever can be refused is checked before that
 * call, so a refused request saves nothing. Translations are documents of their own under a key
 * made from document and language, but revisions and ETags in the answers are those of the
 * original. Replacing a section and changing a task end by reading the stored result back for the
 * answer.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { TemplateOrigin } from '#schema/agent/summary/v1/document_pb.ts';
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
import { momentIdOf, runIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { expectRevision } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { asOwner } from '../projects/momentAccess.ts';
import { translationKey } from './results.ts';
import { saveRevision } from './saveRevision.ts';

const notFound = (what: string) =>
  new HttpError(404, 'SUMMARY_DOCUMENT_PART_NOT_FOUND', `The document has no such ${what}`);

/** Handles requests for summaries, and for the changes that readers make in them. */
export const documents: Controller = (context) => {
  const { collections, processor } = context;

  /** Whether the owner has requested a new summary, which will replace this one with all its changes. */
  function isBeingReplaced(uid: number, documentId: string) {
    // A document without a moment, or a moment without progress, counts as not being replaced, so
    // it can be edited.
    const moment = collections.moments.find(uid, momentIdOf(documentId))?.moment;
    const progress = moment && processor.progressOf(moment.id);
    return progress?.events.some(({ regenerating }) => regenerating) ?? false;
  }

  /** Returns the document that the user wants to change. Throws if it has changed since the client read it. */
  function getUnchanged({ uid, params }: ApiRequest, revision: bigint) {
    const document = collections.documents.get(uid, params.document!);
    // The revision alone would not catch this case, as the old document keeps its revision while
    // the new summary is in the making. Both refusals have the same code, so clients can treat
    // them alike.
    if (isBeingReplaced(uid, document.documentId))
      throw new HttpError(409, 'SUMMARY_DOCUMENT_CONFLICT', 'A new summary is being written');
    expectRevision(document, revision, 'SUMMARY_DOCUMENT_CONFLICT');
    return document;
  }

  /** Returns the current version of a section, with the revision of its document. */
  function currentSection({ uid, params }: ApiRequest, language = '') {
    const document = collections.documents.get(uid, params.document!);
    const translated = collections.documents.find(uid, translationKey(params.document!, language));
    // If nothing is stored for the language, the section comes from the original. The revision
    // below is the original's in both cases, since `getUnchanged` compares with that one.
    const { templates } = translated ?? document;
    const template = templates.find((each) => each.templateId === params.template);
    const { revision } = document;
    return { template, delta: { documentRevision: revision }, etag: String(revision) };
  }

  function readSection(call: ApiRequest) {
    // Reads the language from the same request that made the change, so the answer shows the
    // version that was just saved.
    const { language } = read(UpdateDocumentTemplateRequestSchema, call);
    return reply(UpdateDocumentTemplateResponseSchema, currentSection(call, language));
  }

  function readTask(call: ApiRequest) {
    const { template: section, ...version } = currentSection(call);
    // Sections of other kinds have no tasks, so the answer then simply contains no task.
    const tasks = section?.template.case === 'todoTemplate' ? section.template.value.tasks : [];
    const task = tasks.find(({ taskId }) => taskId === call.params.task);
    return reply(UpdateSummaryTaskResponseSchema, { task, ...version });
  }

  function get(call: ApiRequest) {
    const { includeSpeakerMap, languages } = read(GetSummaryDocumentRequestSchema, call);
    const momentId = momentIdOf(call.params.document!);
    // From here on, the lookups use the user id that `asOwner` returns, not the one of the call.
    const { uid, params } = asOwner(context, call, momentId);
    const document = collections.documents.get(uid, params.document!);
    // A language without a stored translation is dropped, not answered with a gap. If `en` and
    // `fr` are requested and only French exists, `documents` has one entry, so clients must not
    // match it to `languages` by position.
    return reply(GetSummaryDocumentResponseSchema, {
      document,
      documents: languages.flatMap(
        (language) =>
          collections.documents.find(uid, translationKey(document.documentId, language)) ?? [],
      ),
      etag: String(document.revision),
      speakerMap: includeSpeakerMap
        ? collections.speakerMaps.find(uid, runIdOf(momentId))
        : undefined,
    });
  }

  function replaceSection(call: ApiRequest) {
    const request = read(UpdateDocumentTemplateRequestSchema, call);
    const document = getUnchanged(call, request.expectedDocumentRevision);
    const language = request.language || document.language;
    // This index is found in the original but used for the translations as well. It relies on all
    // versions having their sections in the same order.
    const index = document.templates.findIndex((each) => each.templateId === call.params.template);
    if (index < 0 || !request.template) throw notFound('section');
    // The fields after the spread overwrite whatever the client sent for them. The revision counts
    // on from the original's section even if a translation is saved: 3 becomes 4.
    const template = {
      ...request.template,
      templateId: call.params.template!,
      revision: document.templates[index]!.revision + 1n,
      origin: TemplateOrigin.USER_EDITED,
      needsReview: false,
      lastEditedAt: timestampNow(),
    };
    // A correction in one language makes a review necessary in the others, unless it is itself the result of a review.
    const isCorrection = !currentSection(call, language).template?.needsReview;
    // The function is applied to the sections of each language. `isCorrection` has to be known
    // before this call, because saving clears the mark from which it is derived.
    saveRevision(context, call.uid, document, (sections, sectionsLanguage) => {
      const before = sections[index]!;
      // A mark that is already set stays until the section is saved in that very language.
      const needsReview = before.needsReview || isCorrection;
      const section = sectionsLanguage === language ? template : { ...before, needsReview };
      // The section is taken out before it is put back, so `position` counts places in the
      // shortened list. Moving A in A, B, C to position 2 gives B, C, then B, C, A. Other
      // languages move theirs too, which keeps the order equal.
      return sections.toSpliced(index, 1).toSpliced(request.position ?? index, 0, section);
    });
    return readSection(call);
  }

  function deleteSection(call: ApiRequest) {
    const request = read(DeleteDocumentTemplateRequestSchema, call);
    const document = getUnchanged(call, request.expectedDocumentRevision);
    // Sections are matched by id here, so the deletion does not depend on their places.
    saveRevision(context, call.uid, document, (sections) =>
      sections.filter((each) => each.templateId !== call.params.template),
    );
    return { body: {} };
  }

  function changeTask(call: ApiRequest) {
    const request = read(UpdateSummaryTaskRequestSchema, call);
    const document = getUnchanged(call, request.expectedDocumentRevision);
    const section = document.templates.find((each) => each.templateId === call.params.template);
    if (section?.template.case !== 'todoTemplate') throw notFound('task list');
    const current = section.template.value.tasks.find((each) => each.taskId === call.params.task);
    if (!current) throw notFound('task');
    const paths = request.updateMask?.paths ?? [];
    // Only fields that are in the mask and also exist in the patch message are changed. Unknown
    // paths are ignored, and an empty mask changes nothing.
    const changedFields = messageTypeInfo(SummaryTaskPatchSchema).fields.filter(({ name }) =>
      paths.includes(name),
    );
    const patch = request.patch as unknown as Record<string, unknown>;
    // The mask uses the schema's names, but the objects have camel-case keys, hence the step from
    // `name` to `jsonName`. A patch with two fields and a mask that names one changes only that
    // one.
    const changes = Object.fromEntries(
      changedFields.map(({ jsonName }) => [jsonName, patch[jsonName]]),
    );
    const withChanges = (task: TodoTask): TodoTask =>
      task.taskId === current.taskId ? { ...task, ...changes } : task;
    // The language is not looked at, so the task gets the same values in every version of the
    // document.
    saveRevision(context, call.uid, document, (sections) =>
      sections.map((each) => {
        const { template } = each;
        // The kind is checked again because `each` may come from another version than the section
        // checked above.
        if (each.templateId !== section.templateId || template.case !== 'todoTemplate') return each;
        const value = { ...template.value, tasks: template.value.tasks.map(withChanges) };
        return { ...each, template: { case: 'todoTemplate', value } };
      }),
    );
    return readTask(call);
  }

  return {
    calls: [
      ['GET', '/summary/documents/{document}', 'user', get],
      ['PUT', '/summary/documents/{document}/templates/{template}', 'editor', replaceSection],
      ['DELETE', '/summary/documents/{document}/templates/{template}', 'editor', deleteSection],
      [
        'PATCH',
        '/summary/documents/{document}/templates/{template}/tasks/{task}',
        'editor',
        changeTask,
      ],
    ],
  };
};
