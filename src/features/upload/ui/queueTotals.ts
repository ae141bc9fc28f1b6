import { t } from '#i18n/texts.ts';
import { isWithService, type RecordingUploadRecoveryItem } from '../copies/notices.ts';

const isMoving = ({ uploading, state }: RecordingUploadRecoveryItem): boolean =>
  uploading || state === 'MULTIPART_UPLOADING';

/** Whether the user should know of the copy: it needs them or this page to stay, or waits for long or for a network. */
export const concernsUser = (
  { state, durable, lastError }: RecordingUploadRecoveryItem,
  isOnline: boolean,
): boolean => state !== 'WAITING_FOR_NETWORK' || lastError !== undefined || !isOnline || !durable;

/** Whether the user can do something about the copy. */
export const isItemFailed = (item: RecordingUploadRecoveryItem, isChecked: boolean): boolean =>
  (item.state === 'ACTION_REQUIRED' || item.lastError !== undefined) &&
  !isWithService(item) &&
  !item.uploading &&
  !isChecked;

/** A new moment is made of such a copy, which the user must want for each of them. */
export const needsConsent = (item: RecordingUploadRecoveryItem): boolean =>
  item.partial || item.requiresNewMomentConfirmation;

/** Why a copy is still here, as far as the user should know. */
export const reasonOf = (item: RecordingUploadRecoveryItem): string | undefined =>
  item.requiresNewMomentConfirmation && !item.partial
    ? t('recordingRecovery.attachmentUnavailable')
    : item.lastError;

/** Whether the card of what waits for the user says just that. Among several it may tell of another, or be put away. */
export function isOnRecoveryCard(
  message: string,
  items: readonly RecordingUploadRecoveryItem[],
  isOnline: boolean,
): boolean {
  const waiting = items.filter((item) => concernsUser(item, isOnline));
  return waiting.length === 1 && reasonOf(waiting[0]!) === message;
}

/** All uploads together. `checked` holds the ids of those that the user has just asked about. */
export function queueTotals(
  items: readonly RecordingUploadRecoveryItem[],
  checked: ReadonlySet<string>,
) {
  const failed = items.filter((item) => isItemFailed(item, checked.has(item.id)));
  const moving = items.filter(
    (item) => item.state !== 'CLOUD_PROCESSING' && (isMoving(item) || checked.has(item.id)),
  );
  const sent = moving.reduce((sum, { progress = 0 }) => sum + progress, 0);
  const isMeasured = moving.every(({ progress }) => progress !== undefined);
  return {
    total: items.length,
    failures: failed.length,
    retryable: failed.filter((item) => !needsConsent(item)),
    active: moving.length,
    /** Absent while one of the uploads cannot tell how far it is. */
    percent: moving.length > 0 && isMeasured ? Math.round((sent / moving.length) * 100) : undefined,
  };
}
