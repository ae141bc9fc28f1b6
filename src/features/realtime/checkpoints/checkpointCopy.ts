import { storedRecord } from '#base/stored.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import {
  type ConferenceRealtimeCheckpoint,
  emptyCheckpointContent,
  isSameConferenceTarget,
  isValidConferenceCheckpoint,
} from './conferenceCheckpoint.ts';

/**
 * A checkpoint without its transcript and summary. It is written to local storage at once, even while the page is being
 * closed.
 */
type CheckpointCopy = Omit<ConferenceRealtimeCheckpoint, keyof typeof emptyCheckpointContent>;

/** There is one copy for the whole device, because only one conference is recorded at a time. */
const stored = storedRecord('vorlane.conference-realtime-recovery.v1', (copy) =>
  typeof copy === 'object' && copy !== null ? (copy as CheckpointCopy) : undefined,
);

const noContent = { segments: undefined, partialSegment: undefined, liveSummary: undefined };

/**
 * Writes the copy. `responseSequence` must match the transcript in the database, so that the service sends missing
 * lines again.
 */
export function writeCheckpointCopy(
  checkpoint: ConferenceRealtimeCheckpoint,
  responseSequence: string,
): void {
  stored.write({ ...checkpoint, responseSequence, ...noContent });
}

export function removeCheckpointCopyOf(ownerId: number): void {
  if (stored.read()?.ownerId === ownerId) stored.remove();
}

export function removeCheckpointCopy(ownerId: number, target: ConferenceRecordingTarget): void {
  const copy = stored.read();
  const isOwn = copy?.ownerId === ownerId && copy.target;
  if (isOwn && isSameConferenceTarget(copy.target, target)) stored.remove();
}

/** Returns the copy for this session. Deletes a copy that is too old. */
export function readCheckpointCopy(
  ownerId: number,
  target: ConferenceRecordingTarget,
  now: number,
): CheckpointCopy | undefined {
  const copy = stored.read();
  const whole = { ...copy, ...emptyCheckpointContent, responseSequence: '0' };
  if (isValidConferenceCheckpoint(whole, ownerId, target, now)) return copy;
  removeCheckpointCopy(ownerId, target);
  return undefined;
}
