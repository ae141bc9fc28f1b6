import { isId } from '#base/isId.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/** Each moment stands there once, and once more for each time that the service failed with it. */
const stored = () =>
  userRecord('momentsToSumUp', (ids): number[] => (Array.isArray(ids) ? ids.filter(isId) : []));

/** The new moments that nobody has asked the service to sum up yet, as far as this device knows. */
export const pendingSummaries = (): number[] => [...new Set(stored().read())];

/** Keeps in mind that a moment is to be summed up, also should the service not hear of it now. */
export function noteToSumUp(momentId: number): void {
  const { read, write } = stored();
  const known = read();
  if (!known.includes(momentId)) write([...known, momentId]);
}

/** Tells how often the service has failed with the moment, in all visits. */
export function noteSummaryFailure(momentId: number): number {
  const { read, write } = stored();
  const known = read();
  write([...known, momentId]);
  return known.filter((id) => id === momentId).length;
}

export function forgetToSumUp(momentId: number): void {
  const { read, write } = stored();
  write(read().filter((id) => id !== momentId));
}
