/*
 * Joins the recorder store and the moment store into the activity of one moment. `ownRecording`
 * first reduces the recorder to this window's share in the moment, and `momentActivity` then
 * weighs that against the moment store. The hook subscribes to both stores, while
 * `currentActivity` reads them once.
 */
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from '../momentStore.ts';
import { type MomentActivity, momentActivity, type OwnRecording } from './momentActivity.ts';

type MomentStatus = Pick<Moment, 'id' | 'status'>;

function ownRecording(recorder: RecorderState, momentId: number): OwnRecording | undefined {
  const { activeMomentId, interruptedMomentId } = recorder;
  if (activeMomentId === momentId && isRecording(recorder)) return 'running';
  // An active moment that isn't recording right now also ends up here, as does an interrupted one.
  return [activeMomentId, interruptedMomentId].includes(momentId) ? 'held' : undefined;
}

/** Returns what is happening to a moment, for components. */
export function useMomentActivity(moment: MomentStatus): MomentActivity {
  const own = useRecorderStore((recorder) => ownRecording(recorder, moment.id));
  return useMomentStore((store) => momentActivity(moment, store, own));
}

/** Returns what is happening to a moment, for code that doesn't render. */
export const currentActivity = (moment: MomentStatus): MomentActivity =>
  momentActivity(
    moment,
    useMomentStore.getState(),
    ownRecording(useRecorderStore.getState(), moment.id),
  );
