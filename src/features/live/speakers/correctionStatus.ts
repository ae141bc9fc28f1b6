/*
 * Turns a correction entry into what the status line shows: a text, the first error, and whether
 * to offer a retry or a dismissal.
 */
import type { TextKey } from '#i18n/keys.ts';
import {
  isSpeakerCorrectionRunning,
  type SpeakerCorrectionEntry,
} from '#models/speakers/correctionEntry.ts';
import type { SpeakerCorrectionStep } from '#models/speakers/corrections.ts';

/**
 * The order decides which error is shown if several steps have one. Without an operation there are
 * no steps, and a retry then depends on `rejected` alone.
 */
function stepsOf({ operation }: SpeakerCorrectionEntry): SpeakerCorrectionStep[] {
  if (!operation) return [];
  const { identity_sync, enrollment, prior_sample_cleanup, compensation } = operation;
  return [identity_sync, enrollment, prior_sample_cleanup, compensation];
}

/**
 * The order of the checks matters. A failed operation that already has a speaker isn't 'failed'
 * here: it goes on to 'savedPending' or 'saved', because the name was kept even though a later
 * step failed.
 */
function statusName({ rejected, operation }: SpeakerCorrectionEntry) {
  if (rejected || (operation?.status === 'failed' && !operation.speaker)) return 'failed';
  if (operation?.status === 'completed' || operation?.status === 'superseded')
    return operation.status;
  if (!operation?.speaker) return 'pending';
  return isSpeakerCorrectionRunning(operation) ? 'savedPending' : 'saved';
}

/** Returns how a correction is shown to the user, and whether it can be repeated or dismissed. */
export const correctionStatus = (
  entry: SpeakerCorrectionEntry,
): { textKey: TextKey; error?: string; canRetry: boolean; isOver: boolean } => ({
  textKey: `speakerCorrection.${statusName(entry)}`,
  error: entry.error || stepsOf(entry).find(({ error }) => error)?.error?.message,
  canRetry: entry.operation
    ? stepsOf(entry).some(({ state }) => state === 'retryable_failure')
    : !entry.rejected,
  isOver: !['pending', 'savedPending'].includes(statusName(entry)),
});
