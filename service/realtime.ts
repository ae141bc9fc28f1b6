import { ListActiveRecordingSessionsResponseSchema } from '#schema/vorlane/recording/v1/active_sessions_pb.ts';
import type { Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** Recordings that are going on. */
export const realtime: Family = () => ({
  calls: [
    [
      'GET',
      '/realtime/recording-sessions',
      'user',
      () => reply(ListActiveRecordingSessionsResponseSchema),
    ],
  ],
});
