import type { SharedRecordingLiveEvent } from '#schema/vorlane/sharing/v1/live_pb.ts';

/**
 * Returns a function that checks whether an event is new. The function throws if a stream doesn't begin with a
 * snapshot.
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
