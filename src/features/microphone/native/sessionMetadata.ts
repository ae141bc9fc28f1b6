import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import type { RecordingIdentity } from '#records/moments/recordingIdentity.ts';

/** Kept beside what the phone recorded, for the case that the application is killed before the recording ends. */
export interface NativeSessionMetadata extends RecordingIdentity {
  ownerId: number;
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

function parseMetadata(stored: unknown): NativeSessionMetadata | undefined {
  if (!isRecord(stored)) return undefined;
  const { ownerId, title, occurredAt, timeZone, idempotencyKey } = stored;
  if (!Number.isSafeInteger(ownerId)) return undefined;
  if (![title, occurredAt, timeZone, idempotencyKey].every(isFilled)) return undefined;
  return { ownerId, title, occurredAt, timeZone, idempotencyKey } as NativeSessionMetadata;
}

const metadataOf = (sessionId: string) =>
  storedRecord(`vorlane.nativeRecording.${sessionId}`, parseMetadata);

export const readNativeSessionMetadata = (sessionId: string): NativeSessionMetadata | undefined =>
  metadataOf(sessionId).read();

export const saveNativeSessionMetadata = (
  sessionId: string,
  { ownerId, title, occurredAt, timeZone, idempotencyKey }: NativeSessionMetadata,
): void => metadataOf(sessionId).write({ ownerId, title, occurredAt, timeZone, idempotencyKey });

export const removeNativeSessionMetadata = (sessionId: string): void =>
  metadataOf(sessionId).remove();
