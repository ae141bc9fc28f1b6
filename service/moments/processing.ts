/*
 * Handles requests to process a moment, to ask about that work and to write its summary again.
 * `processor.begin` does the work in the background and returns the run at once, so the replies
 * describe a beginning and not a result. No jobs are stored: `jobOf` derives one from the run
 * whenever it is needed.
 */
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import {
  MomentProcessingJobSchema,
  MomentProcessingJobStatus,
  ProcessMomentRequestSchema,
  RegenerateMomentSummaryRequestSchema,
  StartMomentProcessingJobResponseSchema,
} from '#schema/vorlane/moment/v1/processing_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import { momentIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { expectRevision } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { followProcessing } from './processingStream.ts';

/** Starts the processing of moments, and returns its state. */
export const processing: Controller = (context) => {
  const { collections, processor } = context;
  // The stored id is used because `params.id` is a string, while the processor keeps its jobs
  // under bigint ids.
  const idOf = ({ uid, params }: ApiRequest) => collections.moments.get(uid, params.id!).moment!.id;

  /**
   * Returns the state of a run as a job with the same id. The job is completed as soon as there is a transcript that
   * can be summarized.
   */
  function jobOf(uid: number, { runId, status, progress, error, startedAt, finishedAt }: Run) {
    const stage: MomentProcessingStage = Number(progress?.stage ?? 0);
    // Relies on the stages being numbered in the order of processing. A run that is still RUNNING
    // at FINALIZING gives a COMPLETED job, but a FAILED run gives a FAILED job at any stage.
    const hasTranscript =
      status === RunStatus.COMPLETED || stage >= MomentProcessingStage.SUMMARIZING;
    const { RUNNING, COMPLETED, FAILED } = MomentProcessingJobStatus;
    return {
      jobId: runId,
      momentId: collections.moments.find(uid, momentIdOf(runId))?.moment!.id,
      summaryRunId: runId,
      status: status === RunStatus.FAILED ? FAILED : hasTranscript ? COMPLETED : RUNNING,
      stage,
      error,
      createdAt: startedAt,
      finishedAt,
    };
  }

  // A moment's run id is derived from its own id, so after a second start the same job id shows
  // the newer processing.
  const getJob = ({ uid, params }: ApiRequest) =>
    reply(MomentProcessingJobSchema, jobOf(uid, collections.runs.get(uid, params.job!)));

  function start(call: ApiRequest) {
    const { summaryOptions } = read(ProcessMomentRequestSchema, call);
    const run = processor.begin(call.uid, idOf(call), summaryOptions?.detailLevel);
    const job = jobOf(call.uid, run);
    return reply(StartMomentProcessingJobResponseSchema, { job, idempotency: {} });
  }

  function regenerate(call: ApiRequest) {
    const request = read(RegenerateMomentSummaryRequestSchema, call);
    const { summaryOptions, expectedTranscriptRevision } = request;
    const id = idOf(call);
    const transcript = collections.transcripts.get(call.uid, id);
    // Must come before `begin`, which immediately changes the run and the moment.
    expectRevision(transcript, expectedTranscriptRevision, 'MOMENT_TRANSCRIPT_CONFLICT');
    // The existing transcript is kept, and `true` marks the run as requested by the user.
    return reply(RunSchema, processor.begin(call.uid, id, summaryOptions?.detailLevel, true));
  }

  return {
    calls: [
      ['POST', '/moments/{id}/processing-jobs', 'user', start],
      ['GET', '/moment-processing-jobs/{job}', 'user', getJob],
      ['POST', '/moments/{id}:regenerate', 'user', regenerate],
    ],
    streams: [
      ['/ws/moments/{id}/stream', 'vorlane.v1.moment-stream', 'user', followProcessing(context)],
    ],
  };
};
