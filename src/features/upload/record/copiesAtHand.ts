import { createSerialQueue } from '#base/createSerialQueue.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { beginPeriod, currentPeriod } from './period.ts';
import { publishItems, type RecordingUploadRecoveryItem } from './notices.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from './copy.ts';

/** The copies that are at hand, by id. */
export const copiesAtHand = new Map<string, RecordingUploadRecoveryRecord>();
/** Copies that are being sent whole, or deleted: nobody changes where they belong meanwhile. */
export const busyCopies = new Set<string>();
/** Copies that are just being registered. */
export const registrations = createSerialQueue();

export const currentOwnerId = (): number | undefined => currentPeriod().ownerId;

export function setOwner(id: number): void {
  beginPeriod(id);
  publishNotices();
}

export const isVisible = ({ ownerId }: RecordingUploadRecoveryRecord): boolean =>
  currentOwnerId() !== undefined && (ownerId === currentOwnerId() || ownerId === 0);

/** What a recording is known by: its pieces, or the file that came whole. */
export const recordingIdOf = ({
  segmentedLocalId,
  recoveryId,
}: Pick<RecordingUploadRecoveryRecord, 'segmentedLocalId' | 'recoveryId'>): string =>
  segmentedLocalId ?? `recovery-${recoveryId}`;

/**
 * The copy of a recording that is shown and sent. There may be several, as it may have been copied again after it had
 * grown: then the longest counts.
 */
export const copyOf = (recordingId: string): RecordingUploadRecoveryRecord | undefined =>
  [...copiesAtHand.values()]
    .filter((copy) => recordingIdOf(copy) === recordingId && isVisible(copy))
    .reduce<RecordingUploadRecoveryRecord | undefined>(
      (best, each) => (best && best.file.size >= each.file.size ? best : each),
      undefined,
    );

const isShown = (record: RecordingUploadRecoveryRecord): boolean =>
  !record.attached &&
  (record.state !== 'STANDBY' ||
    record.progress !== undefined ||
    busyCopies.has(record.recoveryId)) &&
  copyOf(recordingIdOf(record)) === record;

const toItem = (record: RecordingUploadRecoveryRecord): RecordingUploadRecoveryItem => ({
  recoveryId: record.recoveryId,
  durable: record.durable,
  partial: record.partial,
  filename: record.file.name,
  sizeBytes: record.file.size,
  createdAt: record.createdAt,
  lastError: record.lastError,
  segmentedLocalId: record.segmentedLocalId,
  requiresNewMomentConfirmation: needsNewMomentConfirmation(record),
  progress: record.progress,
  state: record.state,
  uploading:
    record.state !== 'CLOUD_PROCESSING' &&
    (busyCopies.has(record.recoveryId) || record.progress !== undefined),
});

/** Shows what waits, first what the user can do something about. */
export function publishNotices(): void {
  const items = [...copiesAtHand.values()]
    .filter(isShown)
    .toSorted(
      (one, other) =>
        Number(isSentElsewhere(one)) - Number(isSentElsewhere(other)) ||
        one.createdAt - other.createdAt,
    )
    .map(toItem);
  publishItems('copies', items);
}

/** The user has signed out. What only the memory holds stays there until its owner comes back. */
export function forgetCopies(): void {
  busyCopies.clear();
  for (const record of copiesAtHand.values()) {
    if (record.durable) copiesAtHand.delete(record.recoveryId);
    else Object.assign(record, { state: 'WAITING_FOR_NETWORK', progress: undefined });
  }
  publishNotices();
}

onSessionReset(forgetCopies);
