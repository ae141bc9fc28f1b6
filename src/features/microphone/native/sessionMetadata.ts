import { backedUpRecord, restoreLostRecords } from '#base/backups.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedKeys } from '#base/stored.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';

/**
 * Information about a recording that the phone's own encoder makes. It is stored, because the application may be killed
 * before the recording ends.
 */
export interface NativeSessionMetadata extends RecordingIdentity {
  ownerId: number;
  /** Start of the recording, as ISO 8601. Earlier versions of the client didn't store it. */
  startedAt?: string;
  /**
   * Set when the user has stopped this recording, or has chosen to continue or finish it. Otherwise, the phone may have
   * recorded on without its page, and the user is asked before other people can hear the sound.
   */
  isWanted?: boolean;
  /** How much had been recorded before this session, if an earlier recording was continued. */
  recordedEarlierMs?: number;
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

function parseMetadata(stored: unknown): NativeSessionMetadata | undefined {
  if (!isRecord(stored)) return undefined;
  const { ownerId, startedAt, title, occurredAt, timeZone, idempotencyKey } = stored;
  if (!Number.isSafeInteger(ownerId)) return undefined;
  if (![title, occurredAt, timeZone, idempotencyKey].every(isFilled)) return undefined;
  const metadata = {
    ownerId,
    title,
    occurredAt,
    timeZone,
    idempotencyKey,
  } as NativeSessionMetadata;
  if (stored.isWanted === true) metadata.isWanted = true;
  if (typeof stored.recordedEarlierMs === 'number')
    metadata.recordedEarlierMs = stored.recordedEarlierMs;
  return isFilled(startedAt) ? { ...metadata, startedAt } : metadata;
}

const prefix = 'vorlane.nativeRecording.';

const metadataOf = (sessionId: string) => backedUpRecord(prefix + sessionId, parseMetadata);

/** Whether the backup is the last version of the metadata. Only `isWanted` changes after the start of a recording. */
const isNewer = (backup: string): boolean =>
  (JSON.parse(backup) as NativeSessionMetadata).isWanted === true;

/**
 * Restores metadata that was lost when the application was killed. A recording without metadata would go to the next
 * user who signs in.
 */
export const restoreNativeSessionMetadata = (): Promise<void> =>
  restoreLostRecords(prefix, isNewer).catch(() => {});

export const readNativeSessionMetadata = (sessionId: string): NativeSessionMetadata | undefined =>
  metadataOf(sessionId).read();

export const saveNativeSessionMetadata = (
  sessionId: string,
  metadata: NativeSessionMetadata,
): void => metadataOf(sessionId).write(metadata);

/** Stores that the user wants all sound of this session in the recording's moment. */
export function noteWantedSession(sessionId: string): void {
  const { read, write } = metadataOf(sessionId);
  const metadata = read();
  if (metadata) write({ ...metadata, isWanted: true });
}

/** Stores that the user wants all sound that the phone still has of a recording in its moment. */
export function noteWantedRecording(recordingKey: string): void {
  const sessionIds = storedKeys(prefix).map((key) => key.slice(prefix.length));
  for (const sessionId of sessionIds)
    if (readNativeSessionMetadata(sessionId)?.idempotencyKey === recordingKey)
      noteWantedSession(sessionId);
}

export const removeNativeSessionMetadata = (sessionId: string): void =>
  metadataOf(sessionId).remove();
