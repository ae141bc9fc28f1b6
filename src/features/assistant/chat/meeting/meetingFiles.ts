import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ChatInputReference } from '../input.ts';

const stored = (assetId: number) =>
  userRecord(
    'meetingFiles',
    (value) => (isRecord(value) ? (value as unknown as ChatInputReference) : undefined),
    { part: assetId },
  );

/** A meeting that goes on is sent as a text file, and the service keeps no more of it: what it was, only the device knows. */
export const rememberMeetingFile = (assetId: number, meeting: ChatInputReference): void =>
  stored(assetId).write(meeting);

export const meetingOfFile = (assetId: number): ChatInputReference | undefined =>
  stored(assetId).read();
