import type { SharedRecordingLiveEvent } from '#schema/vorlane/sharing/v1/live_pb.ts';

/**
 * Lets each event of a connection through once and in order. Every row of events begins with a snapshot, and may begin
 * anew.
 */
export function eventOrder() {
  let streamId = '';
  let newest = 0n;
  return ({ streamId: id, sequence, event }: SharedRecordingLiveEvent): boolean => {
    if (event.case === 'snapshot' && id !== streamId) {
      streamId = id;
      newest = 0n;
    }
    if (event.case !== 'accessEnded' && id !== streamId)
      throw new Error('Live share requires a snapshot');
    if (sequence <= newest) return false;
    newest = sequence;
    return true;
  };
}
