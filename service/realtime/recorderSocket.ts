import type { WebSocket } from 'ws';
import {
  type RealtimeTranscribeClientMessage as Message,
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { hear, say } from '../ground/frames.ts';
import { Refusal } from '../ground/refusal.ts';
import type { Listener } from './listener.ts';
import type { Recordings } from './recordings.ts';

/** Tells the recorder everything that its listener finds out. */
async function report(socket: WebSocket, { told }: Listener) {
  let sequence = 0n;
  for await (const event of told.follow()) {
    sequence += 1n;
    say(socket, RealtimeTranscribeServerMessageSchema, { sequence, event });
  }
}

/** Takes up a recording, or says why not before the connection ends. */
function start(socket: WebSocket, recordings: Recordings, uid: number, message: Message) {
  try {
    void report(socket, recordings.listen(uid, message));
  } catch (failure) {
    if (failure instanceof Refusal) {
      const { code, message: text } = failure;
      const event = { case: 'error' as const, value: { code, message: text } };
      say(socket, RealtimeTranscribeServerMessageSchema, { event });
    }
    throw failure;
  }
}

/** The connection over which a recorder sends its audio. */
export function openRecorderSocket(socket: WebSocket, recordings: Recordings, uid: number) {
  let begun = '';
  hear(socket, RealtimeTranscribeClientMessageSchema, (message) => {
    if (message.type === TranscribeMessageType.START) {
      start(socket, recordings, uid, message);
      begun = message.sessionId;
    } else if (message.sessionId !== begun) {
      throw new Refusal(409, 'RECORDING_NOT_STARTED', 'The recording was not started here');
    } else if (message.type === TranscribeMessageType.AUDIO) recordings.hear(uid, message);
    else recordings.stopIncomplete(uid, message);
  });
}
