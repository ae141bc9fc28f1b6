import { randomUuid } from '#base/random.ts';
import { GenerateInlineEditRequestSchema } from '#schema/agent/summary/v1/inline_edit_pb.ts';
import {
  InlineEditJobSchema,
  StartInlineEditJobResponseSchema,
} from '#schema/vorlane/summary/v1/inline_edit_job_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';

/** The transcript segment or the summary section to which the text belongs. */
export type InlineEditTarget =
  | {
      kind: 'transcript';
      run_id: string;
      segment_id: string;
      expected_transcript_revision: number;
    }
  | {
      kind: 'document';
      document_id: string;
      template_id: string;
      expected_document_revision: number;
      language?: string;
    };

export interface InlineEditInput {
  target: InlineEditTarget;
  /** The whole text. `start_offset` and `length` select a part of it, in UTF-8 bytes. */
  source_text: string;
  start_offset: number;
  length: number;
  /** What the service should do with the selected text, in the user's words. */
  instruction: string;
  idempotency_key?: string;
}

export interface InlineEditProposal {
  /** Empty if the selected text should be deleted. */
  replacement_text: string;
  /** Hash of the whole text. The proposal can be applied only while the text still has this hash. */
  source_sha256: string;
  warnings: MomentWarning[];
}

const targetBody = (target: InlineEditTarget) =>
  target.kind === 'transcript'
    ? {
        case: target.kind,
        value: {
          runId: target.run_id,
          segmentId: target.segment_id,
          expectedTranscriptRevision: BigInt(target.expected_transcript_revision),
        },
      }
    : {
        case: target.kind,
        value: {
          documentId: target.document_id,
          templateId: target.template_id,
          expectedDocumentRevision: BigInt(target.expected_document_revision),
          language: target.language ?? '',
        },
      };

/** Lets the service rewrite a part of a text, and returns its proposal. */
export async function generateInlineEdit(input: InlineEditInput): Promise<InlineEditProposal> {
  const begun = await apiCall('POST', '/summary/inline-edit-jobs', {
    body: messageBody(GenerateInlineEditRequestSchema, {
      target: targetBody(input.target),
      selection: {
        sourceText: input.source_text,
        range: { startOffset: BigInt(input.start_offset), length: BigInt(input.length) },
      },
      instruction: input.instruction,
      idempotency: { key: input.idempotency_key ?? randomUuid() },
    }),
    reply: StartInlineEditJobResponseSchema,
    read: ({ job }) => requirePart(job, 'inline edit job'),
  });
  const { result } = await pollDurableJob(begun, {
    type: InlineEditJobSchema,
    path: (id) => path`/summary/inline-edit-jobs/${id}`,
    hasResult: (job) => job.result !== undefined,
  });
  const { replacementText, sourceSha256, warnings } = result!;
  return {
    replacement_text: replacementText,
    source_sha256: sourceSha256,
    warnings: mapServiceWarnings(warnings),
  };
}
