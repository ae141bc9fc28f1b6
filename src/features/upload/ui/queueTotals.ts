import { t } from '#i18n/texts.ts';
import { hasProblem, type RecordingUploadRecoveryItem } from '../copies/notices.ts';

/**
 * Whether the user should know about the recording. A short wait for the network needs no notice, because the upload
 * then starts by itself.
 */
export const concernsUser = (
  { status, durable }: RecordingUploadRecoveryItem,
  isOnline: boolean,
): boolean => status !== 'waiting' || !isOnline || !durable;

/** Whether the upload has failed, so that the user can try again. */
export const isItemFailed = (
  { status, uploading }: RecordingUploadRecoveryItem,
  isChecking: boolean,
): boolean => hasProblem(status) && !uploading && !isChecking;

/** Returns why the recording is still on this device, or undefined if the user doesn't need to know. */
export const reasonOf = (item: RecordingUploadRecoveryItem): string | undefined =>
  item.lastError ??
  (item.requiresNewMomentConfirmation ? t('recordingRecovery.attachmentUnavailable') : undefined);

/** Whether the recovery card already shows this message. With several recordings, the card may show another message. */
export function isOnRecoveryCard(
  message: string,
  items: readonly RecordingUploadRecoveryItem[],
  isOnline: boolean,
): boolean {
  const waiting = items.filter((item) => concernsUser(item, isOnline));
  return waiting.length === 1 && reasonOf(waiting[0]!) === message;
}

/** Adds up all uploads. `checkingIds` holds the ids of recordings whose progress the user has just requested. */
export function queueTotals(
  items: readonly RecordingUploadRecoveryItem[],
  checkingIds: ReadonlySet<string>,
) {
  const failed = items.filter((item) => isItemFailed(item, checkingIds.has(item.id)));
  const moving = items.filter(
    ({ id, status, uploading }) =>
      status === 'inParts' || (status !== 'processing' && (uploading || checkingIds.has(id))),
  );
  const sent = moving.reduce((sum, { progress = 0 }) => sum + progress, 0);
  const isMeasured = moving.every(({ progress }) => progress !== undefined);
  return {
    total: items.length,
    failures: failed.length,
    retryable: failed.filter(({ status }) => status !== 'question'),
    active: moving.length,
    /** Undefined while any upload doesn't report its progress. */
    percent: moving.length > 0 && isMeasured ? Math.round((sent / moving.length) * 100) : undefined,
  };
}
