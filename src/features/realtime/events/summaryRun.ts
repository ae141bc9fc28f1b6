/*
 * Takes in each state of a summary run: its id becomes the current one for the session and the
 * recorder, known speakers are applied again, and a failure may be shown.
 */
import { showLiveError } from '#features/recorderState/changes.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { isNoSpeechCode } from '#models/moments/noSpeech.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { channel } from '../channel/channel.ts';
import { applyKnownSpeakerMap } from './speakers.ts';

/** Returns the message for a run that failed or was cancelled. Undefined if it failed only because nobody spoke. */
export function runFailureMessage({ status, error }: Run): string | undefined {
  const isCancelled = status === RunStatus.CANCELLED;
  if (!isCancelled && status !== RunStatus.FAILED) return undefined;
  // Checked after the status, so this silences a cancelled run as well as a failed one.
  if (isNoSpeechCode(error?.code)) return undefined;
  return error?.message || t(isCancelled ? 'errors.summaryCancelled' : 'errors.summaryFailed');
}

export function handleSummaryRun(run: Run): void {
  const { runId } = run;
  if (!runId) return;
  // Must come before `applyKnownSpeakerMap`, which looks up its map by this id.
  channel.session.runId = runId;
  writeRecorder({ activeSummaryRunId: runId });
  applyKnownSpeakerMap();
  const message = runFailureMessage(run);
  // An error already on display stays.
  if (message && !useRecorderStore.getState().liveError) showLiveError(message);
}
