import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ChatInputReference } from '../input.ts';

type Meetings = Record<number, ChatInputReference>;

const mostFiles = 100;

/** By the ids of the files, which rise. */
const stored = () =>
  storedRecord(`vorlane.chatMeetings.${accessTokenUserId()}.files`, (value): Meetings =>
    isRecord(value) ? (value as Meetings) : {},
  );

/** A meeting that goes on is sent as a text file, and the service keeps no more of it: what it was, only the device knows. */
export function rememberMeetingFile(assetId: number, meeting: ChatInputReference): void {
  const files = stored();
  const newest = Object.entries({ ...files.read(), [assetId]: meeting }).slice(-mostFiles);
  files.write(Object.fromEntries(newest));
}

export const meetingOfFile = (assetId: number): ChatInputReference | undefined =>
  stored().read()[assetId];
