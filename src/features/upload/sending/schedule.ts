import { currentPeriod } from '../copies/period.ts';

type Delivery = (localId: string) => Promise<unknown>;

let deliver: Delivery | undefined;

/** The sender names itself here: timers start it. */
export const registerDelivery = (delivery: Delivery): void => void (deliver = delivery);

export function cancelDelivery(localId: string): void {
  const { timers } = currentPeriod();
  clearTimeout(timers.get(localId));
  timers.delete(localId);
}

/** Sends the recording when that time has come. */
export function scheduleDelivery(localId: string, time: number): void {
  cancelDelivery(localId);
  const { timers } = currentPeriod();
  const start = () => {
    timers.delete(localId);
    deliver?.(localId).catch(() => {});
  };
  timers.set(localId, setTimeout(start, Math.max(0, time - Date.now())));
}
