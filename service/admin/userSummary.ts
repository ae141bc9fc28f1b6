import { timestampOf } from '../core/days.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { type Account, avatarUrlOf, subjectOf } from '../signin/accounts.ts';

/** Returns the data of a user that administrators see. */
export const summaryOf = ({ collections }: Store, { headers }: ApiRequest, account: Account) => ({
  id: BigInt(account.id),
  username: account.username,
  phone: subjectOf(account, 'phone'),
  email: subjectOf(account, 'email'),
  avatarUrl: avatarUrlOf(account, headers.host),
  createdAt: timestampOf(account.createdAt),
  updatedAt: timestampOf(account.updatedAt),
  momentCount: collections.moments.ids(account.id).length,
});
