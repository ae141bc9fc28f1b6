import { ListActiveRecordingSessionsResponseSchema } from '#schema/vorlane/recording/v1/active_sessions_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { parseActiveRecordingSessions } from './records.ts';

/** Returns the recordings that are running on any of the user's devices. */
export const listActiveRecordingSessions = ({ signal }: { signal?: AbortSignal } = {}) =>
  apiCall('GET', '/realtime/recording-sessions', {
    signal,
    reply: ListActiveRecordingSessionsResponseSchema,
    read: parseActiveRecordingSessions,
  });
