import { t } from '#i18n/texts.ts';
import type { RecordingState } from './notices.ts';
import { isBeingCaptured, needsConsent, type Copy } from './copy.ts';
import { goesInPieces, isWholeUntried } from './uploadStrategy.ts';

/** What the user sees of a recording that waits. */
export function stateOf(copy: Copy): RecordingState {
  const { phase, error, retryRound, multipartSource } = copy;
  if (needsConsent(copy)) return 'ACTION_REQUIRED';
  if (phase === 'FINALIZING') return 'CLOUD_PROCESSING';
  if (goesInPieces(copy))
    return multipartSource && retryRound === 0 ? 'MULTIPART_UPLOADING' : 'WAITING_FOR_NETWORK';
  return error === undefined || isWholeUntried(copy) ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED';
}

/** A shorter wait is nothing to tell of. */
const shortWaitMs = 60_000;

/** When its user is to know that it waits by itself. While it is recorded, its page says how it is doing. */
export const showDelayAt = (copy: Copy): number =>
  stateOf(copy) === 'WAITING_FOR_NETWORK' &&
  copy.waitingSince !== undefined &&
  !isBeingCaptured(copy)
    ? // The clock of the device may have been set back since.
      Math.min(copy.waitingSince, Date.now()) + shortWaitMs
    : Infinity;

/** Why it is still on this device, as far as its user is to know. */
export function reasonToWait(copy: Copy): string | undefined {
  if (stateOf(copy) === 'ACTION_REQUIRED') return copy.error;
  return showDelayAt(copy) <= Date.now() ? (copy.error ?? t('common.networkError')) : undefined;
}
