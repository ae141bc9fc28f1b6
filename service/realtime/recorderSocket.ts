import type { WebSocket } from 'ws';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import {
  type RealtimeTranscribeClientMessage as Message,
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { hear, say } from '../ground/frames.ts';
import { Refusal } from '../ground/refusal.ts';
import type { Recordings } from './recordings.ts';

/** The connection over which a device sends what it records. A refusal says why before it ends the connection. */
export function openRecorderSocket(socket: WebSocket, recordings: Recordings, uid: number) {
  let begun = '';

  function take(message: Message) {
    if (message.type === TranscribeMessageType.START) {
      recordings.listen(uid, message, socket);
      begun = message.sessionId;
    } else if (message.sessionId !== begun) {
      throw new Refusal(409, 'RECORDING_NOT_STARTED', 'The recording was not started here');
    } else if (message.type === TranscribeMessageType.AUDIO) recordings.hear(uid, message);
    else recordings.stopIncomplete(uid, message);
  }

  hear(socket, RealtimeTranscribeClientMessageSchema, (message) => {
    try {
      take(message);
    } catch (failure) {
      if (failure instanceof Refusal) {
        const error = fromJson(ErrorDetailSchema, failure.body(''));
        // Audio that came damaged or with a gap comes whole over the next connection.
        const retry = { retryable: message.type === TranscribeMessageType.AUDIO };
        const event = { case: 'error' as const, value: { ...error, $typeName: undefined, retry } };
        say(socket, RealtimeTranscribeServerMessageSchema, { event });
      }
      throw failure;
    }
  });
}
