/*
 * Connects the shared stream of recording events to a conference session by supplying the two
 * parts that differ: how the socket is opened and what the first frame says. Everything else in
 * the options is passed on unchanged.
 */
import { create, toBinary } from '#schema/runtime.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import { path } from '#transport/calls/apiCall.ts';
import { openPublicStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { type RecordingEventOptions, streamRealtimeRecordingEvents } from './recordingEvents.ts';

interface ConferenceSessionEventOptions extends RecordingEventOptions {
  slug: string;
  /**
   * Goes into the path as a number and into the request as a `BigInt`, which throws if the value
   * isn't an integer.
   */
  sessionId: number;
  /** Without an id, the current broadcast is followed. */
  broadcastId?: number;
}

/** Follows the broadcast of a conference session. No sign-in is needed. */
export const streamConferenceSessionEvents = ({
  slug,
  sessionId,
  broadcastId,
  ...options
}: ConferenceSessionEventOptions) =>
  streamRealtimeRecordingEvents({
    ...options,
    // Stands after the spread options, so it wins over an option of the same name.
    openSocket: () =>
      openPublicStream(
        path`/ws/conferences/${slug}/sessions/${sessionId}/events`,
        streamSubprotocols.conferenceSessionEvents,
      ),
    // The caller supplies `afterSequence`, so the frame is built anew from the position it is
    // given.
    openingFrame: (afterSequence) =>
      toBinary(
        StreamConferenceSessionEventsRequestSchema,
        create(StreamConferenceSessionEventsRequestSchema, {
          slug,
          sessionId: BigInt(sessionId),
          afterSequence,
          broadcastId: broadcastId === undefined ? undefined : BigInt(broadcastId),
        }),
      ),
  });
