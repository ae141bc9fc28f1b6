import { currentPeriod } from '../copies/period.ts';

type Delivery = (localId: string) => Promise<unknown>;

let deliver: Delivery | undefined;

/** Sets the function that timers call. `deliver.ts` imports this module, so it can't be imported here. */
export const registerDelivery = (delivery: Delivery): void => void (deliver = delivery);

export function cancelDelivery(localId: string): void {
  const { deliveryTimers } = currentPeriod();
  clearTimeout(deliveryTimers.get(localId));
  deliveryTimers.delete(localId);
}

/** Delivers the recording at the given time. Replaces a delivery that was scheduled before. */
export function scheduleDelivery(localId: string, time: number): void {
  cancelDelivery(localId);
  const { deliveryTimers } = currentPeriod();
  const start = () => {
    deliveryTimers.delete(localId);
    deliver?.(localId).catch(() => {});
  };
  deliveryTimers.set(localId, setTimeout(start, Math.max(0, time - Date.now())));
}
