import { periodState } from '../copies/period.ts';

type Delivery = (localId: string) => Promise<unknown>;

let deliver: Delivery | undefined;

/** Sets the function that timers call. `deliver.ts` imports this module, so it can't be imported here. */
export const registerDelivery = (delivery: Delivery): void => void (deliver = delivery);

/** Running delivery of a recording to its moment. `next` is set if `deliver` was called again during this delivery. */
interface Run {
  running: Promise<unknown>;
  next?: Promise<unknown>;
}

/** Keyed by recording id. */
export const runningDeliveries = periodState(() => new Map<string, Run>());

/** Timers of the next deliveries, keyed by recording id. */
export const deliveryTimers = periodState((end) => {
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  end.addEventListener('abort', () => {
    for (const timer of timers.values()) clearTimeout(timer);
  });
  return timers;
});

export function cancelDelivery(localId: string): void {
  clearTimeout(deliveryTimers().get(localId));
  deliveryTimers().delete(localId);
}

/** Delivers the recording at the given time. Replaces a delivery that was scheduled before. */
export function scheduleDelivery(localId: string, time: number): void {
  cancelDelivery(localId);
  const timers = deliveryTimers();
  const start = () => {
    timers.delete(localId);
    deliver?.(localId).catch(() => {});
  };
  timers.set(localId, setTimeout(start, Math.max(0, time - Date.now())));
}
