import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ChatInputReference } from '../input.ts';

const stored = (assetId: number) =>
  userRecord(
    'meetingFiles',
    (value) => (isRecord(value) ? (value as unknown as ChatInputReference) : undefined),
    { part: assetId },
  );

/** Stores on this device which meeting a text file contains, because the service doesn't store this. */
export const rememberMeetingFile = (assetId: number, meeting: ChatInputReference): void =>
  stored(assetId).write(meeting);

export const meetingOfFile = (assetId: number): ChatInputReference | undefined =>
  stored(assetId).read();
