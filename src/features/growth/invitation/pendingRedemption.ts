import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/** A code that is being redeemed. Whoever sends the same again redeems it once. */
export interface PendingRedemption {
  /** Of the preview. */
  token: string;
  key: string;
}

const parse = (stored: unknown): PendingRedemption | undefined =>
  isRecord(stored) && typeof stored.token === 'string' && typeof stored.key === 'string'
    ? { token: stored.token, key: stored.key }
    : undefined;

/** What the tab remembers of it, also after a reload. */
export function pendingRedemptionOf(userId: number) {
  const record = userRecord('pendingRedemption', parse, { userId, inTab: true });
  return {
    read: record.read,
    remove: record.remove,
    /** Fails where nothing can be stored: after a reload nobody would know of the request. */
    keep(redemption: PendingRedemption): void {
      record.write(redemption);
      if (record.read()?.key !== redemption.key) throw new Error('The redemption cannot be kept');
    },
  };
}
