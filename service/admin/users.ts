import { AdminImpersonateResponseSchema } from '#schema/vorlane/operations/v1/admin_impersonation_pb.ts';
import {
  AdminListUsersRequestSchema,
  AdminListUsersResponseSchema,
} from '#schema/vorlane/operations/v1/admin_user_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../core/accessToken.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { offsetPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { accountsOf, subjectOf } from '../signin/accounts.ts';
import { accountMessage } from '../signin/users.ts';
import { memoryOf } from '../assistant/memory.ts';
import { Administrators } from './administrators.ts';
import { summaryOf } from './userSummary.ts';

export const adminUsers: Controller = (context) => {
  const { state } = context;
  const administrators = new Administrators(state);

  function list(call: ApiRequest) {
    const { query, page: pageRequest } = read(AdminListUsersRequestSchema, call);
    const found = accountsOf(state)
      .all()
      .filter((account) =>
        [account.username, subjectOf(account, 'email'), subjectOf(account, 'phone')].some((text) =>
          text?.toLowerCase().includes(query.toLowerCase()),
        ),
      );
    const { page, pageInfo } = offsetPage(found, pageRequest);
    const users = page.map((account) => summaryOf(context, call, account));
    return reply(AdminListUsersResponseSchema, { users, pageInfo });
  }

  function accountOf({ params }: ApiRequest) {
    const account = accountsOf(state).get(params.id!);
    if (account) return account;
    throw new HttpError(404, 'ACCOUNT_NOT_FOUND', 'There is no such user');
  }

  function impersonate(call: ApiRequest) {
    const { reason } = call.body;
    if (!reason) throw new HttpError(400, 'INVALID_ARGUMENT', 'The request needs a reason');
    const account = accountOf(call);
    const ownPermissions = administrators.permissionsOf(call.uid);
    if (administrators.permissionsOf(account.id).some((code) => !ownPermissions.includes(code)))
      throw new HttpError(
        403,
        'ADMIN_ACCESS_DENIED',
        'This user has permissions that you do not have',
      );
    administrators.note(call.uid, account.id, 'user.impersonate', '', String(reason));
    const granted = reply(AdminImpersonateResponseSchema, {
      accessToken: issueAccessToken(state, { uid: account.id, actor: call.uid }),
      expiresIn: BigInt(accessTokenSeconds),
      user: accountMessage(call, account),
    });
    return { ...granted, isSecret: true };
  }

  /** Returns what the assistant remembers of a user. */
  function audit(call: ApiRequest) {
    const { id } = accountOf(call);
    administrators.note(call.uid, id, 'user.memory.export', '', call.query.get('reason') ?? '');
    return {
      body: { userId: id, memories: memoryOf(state, id).entries.map(({ text }) => text) },
    };
  }

  return {
    calls: [
      administrators.guard(['GET', '/admin/users', 'user', list], 'user.read'),
      administrators.guard(
        ['POST', '/admin/users/{id}:impersonate', 'user', impersonate],
        'user.impersonate',
      ),
      administrators.guard(
        ['GET', '/admin/users/{id}/kg-memory-audit', 'user', audit],
        'user.impersonate',
      ),
    ],
  };
};
