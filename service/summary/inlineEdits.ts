import { createHash, randomUUID } from 'node:crypto';
import {
  type GenerateInlineEditRequest,
  GenerateInlineEditRequestSchema,
} from '#schema/agent/summary/v1/inline_edit_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  InlineEditJobSchema,
  InlineEditJobStatus,
  StartInlineEditJobResponseSchema,
} from '#schema/vorlane/summary/v1/inline_edit_job_pb.ts';
import { momentIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { expectRevision } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { ownerForEditing } from '../projects/momentAccess.ts';

/**
 * Handles requests to rewrite parts of texts. There is no language model, so the result is always the same sentence.
 */
export const inlineEdits: Controller = (context) => {
  const { state, collections } = context;
  const jobs = new Collection(state, 'inline_edit_job', InlineEditJobSchema);

  /** Throws if the user may not change the text, or if it has changed since the client read it. */
  function checkTarget(callerUid: number, { target }: GenerateInlineEditRequest) {
    if (target.case === 'document') {
      const { documentId, expectedDocumentRevision } = target.value;
      const uid = ownerForEditing(context, callerUid, momentIdOf(documentId));
      const document = collections.documents.get(uid, documentId);
      expectRevision(document, expectedDocumentRevision, 'SUMMARY_DOCUMENT_CONFLICT');
      return;
    }
    const { runId, expectedTranscriptRevision } = required(target.value, 'target');
    const momentId = momentIdOf(runId);
    const uid = ownerForEditing(context, callerUid, momentId);
    const transcript = collections.transcripts.find(uid, momentId);
    if (!transcript)
      throw new HttpError(404, 'INLINE_EDIT_TARGET_NOT_FOUND', 'There is no such text');
    expectRevision(transcript, expectedTranscriptRevision, 'MOMENT_TRANSCRIPT_CONFLICT');
  }

  /**
   * Starts a job. The job is already completed, but the response reports it as running. The client gets the result when
   * it requests the job.
   */
  function start(call: ApiRequest) {
    const request = read(GenerateInlineEditRequestSchema, call);
    checkTarget(call.uid, request);
    const jobId = randomUUID();
    const sourceText = request.selection?.sourceText ?? '';
    const result = {
      replacementText: 'No language model writes on this machine.',
      sourceSha256: createHash('sha256').update(sourceText).digest('hex'),
    };
    const status = InlineEditJobStatus.COMPLETED;
    jobs.put(call.uid, jobId, create(InlineEditJobSchema, { jobId, status, result }));
    const job = { jobId, status: InlineEditJobStatus.RUNNING };
    return reply(StartInlineEditJobResponseSchema, { job, idempotency: {} });
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(InlineEditJobSchema, jobs.get(uid, params.job!));

  return {
    calls: [
      ['POST', '/summary/inline-edit-jobs', 'user', start],
      ['GET', '/summary/inline-edit-jobs/{job}', 'user', get],
    ],
  };
};
