import { isRecord } from '#base/isRecord.ts';
import { ownPrefix } from '#transport/session/userStorage.ts';

/** A recording as it is stored in local storage. */
export interface StoredRecording extends Record<string, unknown> {
  id: string;
  token: string;
}

export const keptRecordingPrefix = (userId: number): string => ownPrefix('recordings', userId);

/** Parses a stored recording. Returns undefined if it is damaged. */
export function parseRecord(
  id: string,
  stored: string | null | undefined,
): StoredRecording | undefined {
  try {
    const value: unknown = JSON.parse(stored ?? '');
    const isValid = isRecord(value) && value.id === id && typeof value.token === 'string';
    return isValid && value.token ? (value as StoredRecording) : undefined;
  } catch {
    return undefined;
  }
}
