import { isRecord } from '#base/isRecord.ts';
import { ownPrefix } from '#transport/session/userStorage.ts';

/** A kept recording as it is stored. */
export interface ManagedRecordingContinuityRecord extends Record<string, unknown> {
  id: string;
  token: string;
}

export const keptRecordingPrefix = (userId: number): string => ownPrefix('recordings', userId);

/** The stored recording of that id, unless it is damaged. */
export function parseRecord(
  id: string,
  stored: string | null | undefined,
): ManagedRecordingContinuityRecord | undefined {
  try {
    const value: unknown = JSON.parse(stored ?? '');
    const isSound = isRecord(value) && value.id === id && typeof value.token === 'string';
    return isSound && value.token ? (value as ManagedRecordingContinuityRecord) : undefined;
  } catch {
    return undefined;
  }
}
