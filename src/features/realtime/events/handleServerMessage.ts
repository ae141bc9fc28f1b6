import type { RealtimeTranscribeServerMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { ChannelControls } from './channelControls.ts';

/** Applies what the service sent on the socket of the running recording. */
export function handleRealtimeServerMessage(
  _message: RealtimeTranscribeServerMessage,
  _controls: ChannelControls,
): void {
  throw new Error('Not there yet');
}
