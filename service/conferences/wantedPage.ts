import { ListConferenceSessionBroadcastsRequestSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Asked } from '../ground/asked.ts';
import { read } from '../ground/messages.ts';

/** Which part of a list is asked for. Every list of a conference asks in the same way. */
export const wantedPage = (asked: Asked) =>
  read(ListConferenceSessionBroadcastsRequestSchema, asked).page;
