/*
 * Watches the public broadcast of a recorded session and reports why it ended. Once the recording
 * is attached, it first looks for the broadcast of the moment, repeating this until there is one,
 * and then waits for its end. The effect owns one abort controller for both steps, so a change of
 * session, moment or attachment ends the old watch before a new one starts.
 */
import { useEffect, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { findShownBroadcast } from '#features/recorder/conference/shownBroadcast.ts';
import {
  type BroadcastLoss,
  untilBroadcastEnds,
} from '#features/recorder/conference/watchBroadcastEnd.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/** In milliseconds. */
const interval = 10_000;

/** The service may open the broadcast a little later, or not answer now. */
async function untilShown(
  target: ConferenceRecordingTarget,
  momentId: number,
  signal: AbortSignal,
): Promise<number> {
  for (;;) {
    // A failed request is treated like a broadcast that isn't there yet: both lead to another
    // attempt after 10 seconds.
    const broadcastId = await findShownBroadcast(target, momentId).catch(() => undefined);
    if (broadcastId !== undefined) return broadcastId;
    await abortableDelay(interval, signal);
  }
}

/** Why nobody follows the recording of a session any more, while it goes on. */
export function useSessionLoss(target?: ConferenceRecordingTarget): BroadcastLoss | undefined {
  const momentId = useRecorderStore((recorder) => recorder.activeMomentId);
  const isAttached = useRecorderStore(
    ({ conferenceAttachStatus }) => conferenceAttachStatus === 'attached',
  );
  // The loss is stored with its moment, so it needs no reset. If moment 7 lost its broadcast and
  // moment 8 is recorded next, the ids differ and the hook returns undefined again.
  const [lost, setLost] = useState<{ momentId: number; loss: BroadcastLoss }>();
  // `target` is compared by identity, so a caller that passes a new object on each render would
  // restart the watch each time.
  useEffect(() => {
    if (!target || momentId === undefined || !isAttached) return undefined;
    const watch = new AbortController();
    const follow = async () => {
      const broadcast_id = await untilShown(target, momentId, watch.signal);
      const loss = await untilBroadcastEnds({ ...target, broadcast_id }, watch.signal);
      setLost({ momentId, loss });
    };
    // A rejection, such as that of an aborted wait, leaves the last result as it is and isn't
    // reported.
    follow().catch(() => {});
    return () => watch.abort();
  }, [target, momentId, isAttached]);
  return lost?.momentId === momentId ? lost?.loss : undefined;
}
