import { useEffect, useState } from 'react';
import { findShownBroadcast } from '#features/recorder/conference/shownBroadcast.ts';
import {
  type BroadcastLoss,
  untilBroadcastEnds,
} from '#features/recorder/conference/watchBroadcastEnd.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';

export type SessionLoss = BroadcastLoss | 'ended';

/** Why nobody follows the recording of a session any more, while it goes on. */
export function useSessionLoss(target?: ConferenceRecordingTarget): SessionLoss | undefined {
  const momentId = useRecorderStore((recorder) => recorder.activeMomentId);
  const isAttached = useRecorderStore(
    ({ conferenceAttachStatus }) => conferenceAttachStatus === 'attached',
  );
  const [lost, setLost] = useState<{ momentId: number; loss: SessionLoss }>();
  useEffect(() => {
    if (!target || momentId === undefined || !isAttached) return undefined;
    const watch = new AbortController();
    const follow = async () => {
      const broadcast_id = await findShownBroadcast(target, momentId);
      if (broadcast_id === undefined) return;
      const { loss = 'ended' } = await untilBroadcastEnds(
        { ...target, broadcast_id },
        watch.signal,
      );
      setLost({ momentId, loss });
    };
    follow().catch(() => {});
    return () => watch.abort();
  }, [target, momentId, isAttached]);
  return lost?.momentId === momentId ? lost?.loss : undefined;
}
