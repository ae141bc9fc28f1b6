import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/**
 * A redemption that the service hasn't confirmed yet. Its request can be repeated with the same key, and still counts
 * only once.
 */
export interface PendingRedemption {
  /** The token of the preview. */
  token: string;
  key: string;
}

const parse = (stored: unknown): PendingRedemption | undefined =>
  isRecord(stored) && typeof stored.token === 'string' && typeof stored.key === 'string'
    ? { token: stored.token, key: stored.key }
    : undefined;

/**
 * Returns access to the user's unconfirmed redemption. It is stored for this tab, so that the user can repeat it after
 * a reload.
 */
export function pendingRedemptionOf(userId: number) {
  const record = userRecord('pendingRedemption', parse, { userId, inTab: true });
  return {
    read: record.read,
    remove: record.remove,
    /** Throws if the browser can't store the redemption, because after a reload the user couldn't repeat it. */
    keep(redemption: PendingRedemption): void {
      record.write(redemption);
      if (record.read()?.key !== redemption.key)
        throw new Error('The redemption could not be stored on this device');
    },
  };
}
