import { change, recoveries } from './shelf.ts';

/** Writes the copies that only this page holds: there may be room for them by now. */
export async function storeRecoveriesAgain(): Promise<void> {
  const unsafe = [...recoveries.values()].filter(({ durable }) => !durable);
  await Promise.all(unsafe.map((record) => change(record, {})));
}
