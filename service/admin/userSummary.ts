import { timestampOf } from '../ground/days.ts';
import type { Store } from '../store.ts';
import { type Account, avatarUrlOf } from '../signin/accounts.ts';

/** A user as administrators see them. */
export function summaryOf({ shelves }: Store, account: Account) {
  const subject = (provider: string) =>
    account.identities.find((each) => each.provider === provider)?.subject;
  return {
    id: BigInt(account.id),
    username: account.username,
    phone: subject('phone'),
    email: subject('email'),
    avatarUrl: avatarUrlOf(account),
    createdAt: timestampOf(account.createdAt),
    updatedAt: timestampOf(account.updatedAt),
    momentCount: shelves.moments.of(account.id).length,
  };
}
