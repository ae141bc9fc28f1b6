import { GetMyAdminAccessResponseSchema } from '#schema/vorlane/operations/v1/admin_access_pb.ts';
import type { Controller } from './controller.ts';
import { HttpError } from './core/httpError.ts';
import { reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import { accountsOf, subjectOf } from './signin/accounts.ts';

/** Returns the administrator rights of the sample administrator. Other users get an error. */
export const adminAccess: Controller = ({ state }) => {
  function me({ uid }: ApiRequest) {
    const account = accountsOf(state).get(uid)!;
    // Check only the account's email address. With another sign-in provider, a stranger's user id could be the same
    // text.
    if (subjectOf(account, 'email') !== 'admin@example.com')
      throw new HttpError(403, 'ADMIN_ACCESS_DENIED', 'Only administrators may do this');
    return reply(GetMyAdminAccessResponseSchema, {
      access: {
        user: { id: BigInt(uid), username: account.username },
        permissionCodes: ['conference.speaker.update'],
        isSuperAdmin: true,
        canAccess: true,
      },
    });
  }

  return { calls: [['GET', '/admin/access/me', 'user', me]] };
};
