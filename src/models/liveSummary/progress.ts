import {
  type LiveSummaryProgress as LiveSummaryProgressMessage,
  LiveSummaryState,
  type NativeLiveSummaryProgress as NativeLiveSummaryProgressMessage,
} from '#schema/agent/summary/v1/live_summary_progress_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { isLiveSummaryIncomplete, type LiveSummaryModel } from './model.ts';

const isOrdered = (...amounts: number[]): boolean =>
  amounts.every(
    (amount, index) => Number.isSafeInteger(amount) && amount >= (amounts[index - 1] ?? 0),
  );

const timeOf = ({ updatedAt }: Pick<LiveSummaryProgressMessage, 'updatedAt'>): number =>
  Date.parse(timestampToIso(updatedAt) ?? '');

/** Applies a progress report of the transcription session, unless the report is outdated or invalid. */
export function mergeLiveSummaryProgress(
  model: LiveSummaryModel,
  report: LiveSummaryProgressMessage,
): LiveSummaryModel {
  const { sessionId: session_id, error } = report;
  const state = enumWord(LiveSummaryState, report.state);
  const updated_at = timeOf(report);
  let received = Number(report.receivedInputRevision);
  let processed = Number(report.processedInputRevision);
  if (!state || !session_id || Number.isNaN(updated_at) || !isOrdered(processed, received))
    return model;

  const last = model.progress?.session_id === session_id ? model.progress : undefined;
  const isTerminal = state === 'failed' && error?.metadata.live_summary_terminal === 'true';
  if (last) {
    if (isTerminal) {
      received = Math.max(received, last.received_input_revision);
      processed = Math.max(processed, last.processed_input_revision);
    }
    const isOlder =
      updated_at < last.updated_at ||
      received < last.received_input_revision ||
      processed < last.processed_input_revision;
    if (isOlder) return model;
  }
  return {
    ...model,
    progress: {
      state,
      session_id,
      received_input_revision: received,
      processed_input_revision: processed,
      updated_at,
      incomplete: report.incomplete || Boolean(last?.incomplete),
    },
    nativeProgress: isTerminal ? undefined : model.nativeProgress,
    incomplete: isLiveSummaryIncomplete(model) || report.incomplete,
  };
}

/** Applies a progress report of the run, unless the report is outdated or invalid. */
export function mergeNativeLiveSummaryProgress(
  model: LiveSummaryModel,
  report: NativeLiveSummaryProgressMessage,
  run_id: string,
): LiveSummaryModel {
  const state = enumWord(LiveSummaryState, report.state);
  const updated_at = timeOf(report);
  const accepted = Number(report.acceptedInputSequence);
  const applied = Number(report.appliedInputSequence);
  const evaluated = Number(report.evaluatedInputSequence);
  const isSound = run_id && state && report.revision > 0n && !Number.isNaN(updated_at);
  if (!isSound || !isOrdered(evaluated, applied, accepted)) return model;

  const last = model.nativeProgress?.run_id === run_id ? model.nativeProgress : undefined;
  if (last && BigInt(last.revision) >= report.revision) return model;
  return {
    ...model,
    nativeProgress: {
      run_id,
      revision: String(report.revision),
      state,
      accepted_input_sequence: accepted,
      applied_input_sequence: applied,
      evaluated_input_sequence: evaluated,
      updated_at,
      incomplete: report.incomplete || Boolean(last?.incomplete),
    },
    incomplete: isLiveSummaryIncomplete(model) || report.incomplete,
  };
}
