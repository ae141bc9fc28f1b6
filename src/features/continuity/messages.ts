import type { MessageInitShape } from '@bufbuild/protobuf';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  RealtimeTranscribeClientMessageSchema,
  type RealtimeTranscribeServerMessage,
  RealtimeTranscribeServerMessageSchema,
} from '#schema/vorlane/recording/v1/socket_pb.ts';

/** The path of the WebSocket that receives audio and sends the transcript. */
export const transcribePath = '/ws/realtime/transcribe';

/** A message to the service, with only the fields that differ from their defaults. */
export type RealtimeClientMessage = MessageInitShape<
  typeof RealtimeTranscribeClientMessageSchema
> & {
  $typeName?: undefined;
};

export const encodeRealtimeMessage = (
  message: MessageInitShape<typeof RealtimeTranscribeClientMessageSchema>,
): Uint8Array<ArrayBuffer> =>
  toBinary(
    RealtimeTranscribeClientMessageSchema,
    create(RealtimeTranscribeClientMessageSchema, message),
  );

/** Returns undefined if the data isn't a valid message. */
export function decodeRealtimeMessage(data: unknown): RealtimeTranscribeServerMessage | undefined {
  if (!(data instanceof ArrayBuffer)) return undefined;
  try {
    return fromBinary(RealtimeTranscribeServerMessageSchema, new Uint8Array(data));
  } catch {
    return undefined;
  }
}
