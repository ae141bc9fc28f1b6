import { t } from '#i18n/texts.ts';
import type { RecordingState } from './notices.ts';
import { isBeingCaptured, needsConsent, type Copy } from './copy.ts';
import { goesInPieces, isWholeUntried } from './road.ts';

/** What the user sees of a recording that waits. */
export function stateOf(recording: Copy): RecordingState {
  const { phase, error, retryRound, multipartSource } = recording;
  if (needsConsent(recording)) return 'ACTION_REQUIRED';
  if (phase === 'FINALIZING') return 'CLOUD_PROCESSING';
  if (goesInPieces(recording))
    return multipartSource && retryRound === 0 ? 'MULTIPART_UPLOADING' : 'WAITING_FOR_NETWORK';
  return error === undefined || isWholeUntried(recording)
    ? 'WAITING_FOR_NETWORK'
    : 'ACTION_REQUIRED';
}

/** In milliseconds. A shorter wait is nothing to tell of. */
const shortWait = 60_000;

/** When its user is to know that it waits by itself. While it is recorded, its page says how it is doing. */
export const tellingTime = (recording: Copy): number =>
  stateOf(recording) === 'WAITING_FOR_NETWORK' &&
  recording.waitingSince !== undefined &&
  !isBeingCaptured(recording)
    ? // The clock of the device may have been set back since.
      Math.min(recording.waitingSince, Date.now()) + shortWait
    : Infinity;

/** Why it is still on this device, as far as its user is to know. */
export function reasonToWait(recording: Copy): string | undefined {
  if (stateOf(recording) === 'ACTION_REQUIRED') return recording.error;
  return tellingTime(recording) <= Date.now()
    ? (recording.error ?? t('common.networkError'))
    : undefined;
}
