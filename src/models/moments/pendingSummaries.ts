import { isId } from '#base/isId.ts';
import { userRecord } from '#transport/session/userStorage.ts';

const stored = () =>
  userRecord('momentsToSumUp', (ids): number[] => (Array.isArray(ids) ? ids.filter(isId) : []));

/** The new moments that nobody has asked the service to sum up yet, as far as this device knows. */
export const pendingSummaries = (): number[] => stored().read();

/** Keeps in mind that a moment is to be summed up, also should the service not hear of it now. */
export function noteToSumUp(momentId: number): void {
  const { read, write } = stored();
  write([...new Set([...read(), momentId])]);
}

export function forgetToSumUp(momentId: number): void {
  const { read, write } = stored();
  write(read().filter((id) => id !== momentId));
}
