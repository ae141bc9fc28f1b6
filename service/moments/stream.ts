/*
 * Answers each request on a moment's socket from the status that is stored when the request
 * arrives. A finished or failed moment gets one event, followed by the close of the socket. With
 * any other status nothing is sent and the socket stays open.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  StreamMomentRequestSchema,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { hear, say } from '../ground/frames.ts';

/** Tells how the processing of a moment ended; until then the stream stays silent. */
export const momentStream: Family = ({ shelves }) => {
  function follow(socket: WebSocket, { uid, params }: Asked) {
    hear(socket, StreamMomentRequestSchema, ({ afterSequence }) => {
      const detail = shelves.moments.get(uid, params.id!);
      const { id, status, summaryRunId, processingGeneration, processingError } = detail.moment!;
      // Both events share these fields. The sequence continues from what the client has already
      // seen: after 7, the event carries 8. The sum uses `1n` because the sequence is a bigint.
      const place = {
        momentId: id,
        sequence: afterSequence + 1n,
        createdAt: timestampNow(),
        runId: summaryRunId,
        generation: processingGeneration,
      };
      if (status === MomentStatus.DONE) {
        const event = { case: 'completed' as const, value: { detail } };
        say(socket, StreamMomentResponseSchema, { ...place, event });
      } else if (status === MomentStatus.FAILED) {
        const event = { case: 'failed' as const, value: { error: processingError } };
        say(socket, StreamMomentResponseSchema, { ...place, event });
      } else return;
      // Reached only after an event was sent, since other statuses return above. Code 1000 is
      // WebSocket's normal closure, so a failed moment also ends its stream normally.
      socket.close(1000);
    });
  }

  return {
    calls: [],
    streams: [['/ws/moments/{id}/stream', 'vorlane.v1.moment-stream', 'user', follow]],
  };
};
