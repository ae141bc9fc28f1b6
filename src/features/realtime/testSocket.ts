import type { MessageInitShape } from '@bufbuild/protobuf';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  type RealtimeTranscribeClientMessage,
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
} from '#schema/vorlane/recording/v1/socket_pb.ts';

/** An open socket without a service. `sent` has the messages of the client. The test sends those of the service. */
export class TestSocket {
  readyState: number = WebSocket.OPEN;
  bufferedAmount = 0;
  onmessage?: (event: { data: ArrayBuffer }) => void;
  onclose?: () => void;
  readonly sent: RealtimeTranscribeClientMessage[] = [];

  /** Returns the socket with the type that the client needs. */
  get asWebSocket(): WebSocket {
    return this as unknown as WebSocket;
  }

  send(data: Uint8Array): void {
    this.sent.push(fromBinary(RealtimeTranscribeClientMessageSchema, data));
  }

  receive(message: MessageInitShape<typeof RealtimeTranscribeServerMessageSchema>): void {
    const schema = RealtimeTranscribeServerMessageSchema;
    this.onmessage?.({ data: toBinary(schema, create(schema, message)).slice().buffer });
  }

  close(): void {
    this.readyState = WebSocket.CLOSED;
    this.onclose?.();
  }
}
