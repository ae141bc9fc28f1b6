import type { RealtimeClientMessage } from './messages.ts';

/** The first message on every socket of the running session. */
export function buildRealtimeStartMessage(): RealtimeClientMessage {
  throw new Error('Not there yet');
}
