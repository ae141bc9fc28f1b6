import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/** A redemption that the service hasn't confirmed yet. Requests with the same key count only once. */
export interface PendingRedemption {
  /** The token of the preview. */
  token: string;
  key: string;
}

const parse = (stored: unknown): PendingRedemption | undefined =>
  isRecord(stored) && typeof stored.token === 'string' && typeof stored.key === 'string'
    ? { token: stored.token, key: stored.key }
    : undefined;

/** Returns access to the user's unconfirmed redemption, which survives a reload of this tab. */
export function pendingRedemptionOf(userId: number) {
  const record = userRecord('pendingRedemption', parse, { userId, inTab: true });
  return {
    read: record.read,
    remove: record.remove,
    /** Throws if the browser can't store the redemption. */
    keep(redemption: PendingRedemption): void {
      record.write(redemption);
      if (record.read()?.key !== redemption.key)
        throw new Error('The redemption could not be stored on this device');
    },
  };
}
