import {
  parseSpeakerReviewPrompt,
  projectSpeakerReview,
  type SpeakerReviewPrompt,
} from '#features/speakers/review/prompt.ts';
import { isSettled, type Moment } from '#models/moments/moment.ts';
import { progressViewFromProcessProgress } from '#models/summary/progressView.ts';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  StreamMomentRequestSchema,
  type StreamMomentResponse,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';
import { followStream } from '#transport/streams/resumableStream.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { speakerReviewEvents } from '../speakerReview/reviewEvents.ts';
import type { SummaryJobProgress } from './jobProgress.ts';

/** The run that the caller already knows when it opens the stream. */
export interface MomentStreamHint {
  runId?: string;
  generation?: number;
}

/** How the processing of a moment ended. */
export type MomentStreamOutcome = { run_id?: string } & (
  | { status: 'completed'; speaker_review?: SpeakerReviewPrompt }
  | { status: 'failed'; error?: ProcessingError }
);

type Frame = Pick<StreamMomentResponse, 'runId' | 'generation'>;

/** Returns a filter that accepts events of the followed run, and of any run that replaces it. */
export function runFilter({ runId, generation = 0 }: MomentStreamHint): (frame: Frame) => boolean {
  let known = { runId, generation };
  return (frame) => {
    const told = Number(frame.generation);
    const isOtherRun = Boolean(known.runId) && frame.runId !== known.runId;
    const isNewer = known.generation > 0 && told > known.generation;
    if (told < known.generation || (isOtherRun && !isNewer)) return false;
    known = {
      runId: frame.runId || known.runId,
      generation: Math.max(told, known.generation),
    };
    return true;
  };
}

/** Follows the processing of a moment until it ends. Rejects if the connection is lost and can't be restored. */
function streamMomentProgress(
  momentId: number,
  onProgress: (progress: SummaryJobProgress) => void,
  signal: AbortSignal,
  hint: MomentStreamHint,
): Promise<MomentStreamOutcome> {
  const isWanted = runFilter(hint);

  function receive(frame: StreamMomentResponse): MomentStreamOutcome | void {
    if (!isWanted(frame)) return undefined;
    const { event } = frame;
    const run_id = frame.runId || undefined;
    switch (event.case) {
      case 'progress':
        onProgress({
          ...progressViewFromProcessProgress(event.value),
          run_id,
          generation: Number(frame.generation) || undefined,
          sequence: Number(frame.sequence) || undefined,
        });
        return undefined;
      case 'speakerReviewReady': {
        const detail = projectSpeakerReview(event.value);
        if (detail && detail.moment_id !== momentId)
          throw new Error('Invalid speaker review moment');
        if (detail) speakerReviewEvents.dispatchEvent(new CustomEvent('ready', { detail }));
        return undefined;
      }
      case 'completed':
        return {
          status: 'completed',
          run_id: event.value.detail?.moment?.summaryRunId || run_id,
          speaker_review: parseSpeakerReviewPrompt(event.value.speakerReview),
        };
      case 'failed':
        return { status: 'failed', run_id, error: mapErrorDetail(event.value.error) };
      default:
        return undefined;
    }
  }

  return followStream<StreamMomentResponse, MomentStreamOutcome>({
    name: 'moment stream',
    open: () => openStream(`/ws/moments/${momentId}/stream`, streamSubprotocols.momentStream),
    openingFrame: (afterSequence) =>
      toBinary(
        StreamMomentRequestSchema,
        create(StreamMomentRequestSchema, { id: BigInt(momentId), afterSequence }),
      ),
    read: (frame) => fromBinary(StreamMomentResponseSchema, frame),
    sequenceOf: ({ sequence }) => (sequence > 0n ? sequence : undefined),
    receive,
    silenceLimitMs: 30_000,
    signal,
  });
}

export interface StreamListener {
  onProgress?: (progress: SummaryJobProgress) => void;
  onReview?: (review: SpeakerReviewPrompt) => void;
}

/** The stream in which the service reports its progress. It may end long before the processing does. */
export interface ProgressStream {
  isOpen: boolean;
  /** Resolves when the stream has ended, also after an error. */
  end: Promise<void>;
}

/** Opens the stream, unless the service has nothing to report because no run has begun or the moment is finished. */
export function openProgressStream(
  moment: Moment,
  { onProgress, onReview }: StreamListener,
  signal: AbortSignal,
): ProgressStream | undefined {
  const { id, summary_run_id: runId, processing_generation: generation } = moment;
  if (isSettled(moment) || (!runId && generation === 0)) return undefined;
  const report = (progress: SummaryJobProgress) => onProgress?.(progress);
  const outcome = streamMomentProgress(id, report, signal, { runId, generation });
  const stream = { isOpen: true, end: Promise.resolve() };
  stream.end = outcome
    .then((end) => {
      if (end.status === 'completed' && end.speaker_review) onReview?.(end.speaker_review);
    })
    // Without the stream, polling finds out how the processing ends.
    .catch(() => {})
    .finally(() => (stream.isOpen = false));
  return stream;
}
