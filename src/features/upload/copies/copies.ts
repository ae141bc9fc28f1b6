import { createSerialQueue } from '#base/createSerialQueue.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { type RecordingUploadRecoveryItem, useRecordingUploadRecoveryNotices } from './notices.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from './records.ts';

/** The copies that are at hand, by id. */
export const copiesAtHand = new Map<string, RecordingUploadRecoveryRecord>();
/** The upload or the deletion that goes on for a copy: never two at a time. */
export const runs = new Map<string, Promise<boolean>>();
/** Copies that are just being registered. */
export const registrations = createSerialQueue();

/** Whose copies these are. A new object for each time that somebody becomes the owner. */
let owner: { id?: number } = {};

export const currentOwnerId = (): number | undefined => owner.id;

/** Taken before asynchronous work; tells afterwards whether the copies still belong to the same owner. */
export function ownerGuard(): () => boolean {
  const taken = owner;
  return () => taken === owner;
}

export function setOwner(id: number): void {
  if (owner.id !== id) owner = { id };
  publishNotices();
}

export const isVisible = (record: RecordingUploadRecoveryRecord): boolean =>
  owner.id !== undefined && (record.ownerId === owner.id || record.ownerId === 0);

/** The copies of one recording, itself among them. */
export const copiesOf = (record: RecordingUploadRecoveryRecord): RecordingUploadRecoveryRecord[] =>
  [...copiesAtHand.values()].filter(
    (each) =>
      each === record ||
      (record.segmentedLocalId !== undefined &&
        each.segmentedLocalId === record.segmentedLocalId &&
        each.ownerId === record.ownerId),
  );

/** A recording may have been copied again after it had grown. Only its longest copy is shown and sent. */
export const largestRecoveryCopy = (
  record: RecordingUploadRecoveryRecord,
): RecordingUploadRecoveryRecord =>
  copiesOf(record).reduce((best, each) => (each.file.size > best.file.size ? each : best), record);

const isShown = (record: RecordingUploadRecoveryRecord): boolean =>
  isVisible(record) &&
  !record.attached &&
  (record.state !== 'STANDBY' || record.progress !== undefined || runs.has(record.recoveryId)) &&
  largestRecoveryCopy(record) === record;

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
    (runs.has(record.recoveryId) || record.progress !== undefined),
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
  useRecordingUploadRecoveryNotices.setState({ items });
}

/** Ends the work for this owner. What only the memory holds stays there until its owner comes back. */
export function forgetCopies(): void {
  owner = {};
  runs.clear();
  for (const record of copiesAtHand.values()) {
    if (record.durable) copiesAtHand.delete(record.recoveryId);
    else Object.assign(record, { state: 'WAITING_FOR_NETWORK', progress: undefined });
  }
  publishNotices();
}

onSessionReset(forgetCopies);
