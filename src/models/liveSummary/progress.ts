import {
  type LiveSummaryProgress as LiveSummaryProgressMessage,
  LiveSummaryState,
  type NativeLiveSummaryProgress as NativeLiveSummaryProgressMessage,
} from '#schema/agent/summary/v1/live_summary_progress_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import {
  isLiveSummaryIncomplete,
  type LiveSummaryModel,
  type LiveSummaryProgress,
  type NativeLiveSummaryProgress,
} from './model.ts';

const isOrdered = (...amounts: number[]): boolean =>
  amounts.every(
    (amount, index) => Number.isSafeInteger(amount) && amount >= (amounts[index - 1] ?? 0),
  );

const timeOf = ({ updatedAt }: Pick<LiveSummaryProgressMessage, 'updatedAt'>): number =>
  Date.parse(timestampToIso(updatedAt) ?? '');

/** Reads a progress report of the transcription session. Returns undefined if the report is invalid. */
function readProgress(report: LiveSummaryProgressMessage): LiveSummaryProgress | undefined {
  const state = enumWord(LiveSummaryState, report.state);
  const { sessionId: session_id, incomplete } = report;
  const updated_at = timeOf(report);
  const received_input_revision = Number(report.receivedInputRevision);
  const processed_input_revision = Number(report.processedInputRevision);
  if (!state || !session_id || Number.isNaN(updated_at)) return undefined;
  if (!isOrdered(processed_input_revision, received_input_revision)) return undefined;
  return {
    state,
    session_id,
    received_input_revision,
    processed_input_revision,
    updated_at,
    incomplete,
  };
}

const isOlder = (next: LiveSummaryProgress, last: LiveSummaryProgress): boolean =>
  next.updated_at < last.updated_at ||
  next.received_input_revision < last.received_input_revision ||
  next.processed_input_revision < last.processed_input_revision;

/** Applies a progress report of the transcription session, unless the report is outdated or invalid. */
export function mergeLiveSummaryProgress(
  model: LiveSummaryModel,
  report: LiveSummaryProgressMessage,
): LiveSummaryModel {
  const next = readProgress(report);
  if (!next) return model;
  const last = model.progress?.session_id === next.session_id ? model.progress : undefined;
  const isFinalFailure =
    next.state === 'failed' && report.error?.metadata.live_summary_terminal === 'true';
  // A final failure counts, even if its report has smaller revisions than earlier reports.
  if (last && isFinalFailure)
    for (const field of ['received_input_revision', 'processed_input_revision'] as const)
      next[field] = Math.max(next[field], last[field]);
  if (last && isOlder(next, last)) return model;
  return {
    ...model,
    progress: { ...next, incomplete: next.incomplete || Boolean(last?.incomplete) },
    // The page prefers the progress of the run, which would hide this failure.
    nativeProgress: isFinalFailure ? undefined : model.nativeProgress,
    incomplete: isLiveSummaryIncomplete(model) || next.incomplete,
  };
}

/** Reads a progress report of the run. Returns undefined if the report is invalid. */
function readNativeProgress(
  report: NativeLiveSummaryProgressMessage,
  run_id: string,
): NativeLiveSummaryProgress | undefined {
  const state = enumWord(LiveSummaryState, report.state);
  const updated_at = timeOf(report);
  const accepted_input_sequence = Number(report.acceptedInputSequence);
  const applied_input_sequence = Number(report.appliedInputSequence);
  const evaluated_input_sequence = Number(report.evaluatedInputSequence);
  if (!run_id || !state || report.revision <= 0n || Number.isNaN(updated_at)) return undefined;
  if (!isOrdered(evaluated_input_sequence, applied_input_sequence, accepted_input_sequence))
    return undefined;
  return {
    run_id,
    revision: String(report.revision),
    state,
    accepted_input_sequence,
    applied_input_sequence,
    evaluated_input_sequence,
    updated_at,
    incomplete: report.incomplete,
  };
}

/** Applies a progress report of the run, unless the report is outdated or invalid. */
export function mergeNativeLiveSummaryProgress(
  model: LiveSummaryModel,
  report: NativeLiveSummaryProgressMessage,
  runId: string,
): LiveSummaryModel {
  const next = readNativeProgress(report, runId);
  if (!next) return model;
  const last = model.nativeProgress?.run_id === runId ? model.nativeProgress : undefined;
  if (last && BigInt(last.revision) >= report.revision) return model;
  return {
    ...model,
    nativeProgress: { ...next, incomplete: next.incomplete || Boolean(last?.incomplete) },
    incomplete: isLiveSummaryIncomplete(model) || next.incomplete,
  };
}
