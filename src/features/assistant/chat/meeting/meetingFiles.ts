import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ChatInputReference } from '../input.ts';

const stored = (assetId: number) =>
  storedRecord(`vorlane.chatMeetings.${accessTokenUserId()}.${assetId}`, (value) =>
    isRecord(value) ? (value as unknown as ChatInputReference) : undefined,
  );

/** A meeting that goes on is sent as a text file, and the service keeps no more of it: what it was, only the device knows. */
export const rememberMeetingFile = (assetId: number, meeting: ChatInputReference): void =>
  stored(assetId).write(meeting);

export const meetingOfFile = (assetId: number): ChatInputReference | undefined =>
  stored(assetId).read();
