import { AdminImpersonateResponseSchema } from '#schema/vorlane/operations/v1/admin_impersonation_pb.ts';
import {
  AdminListUsersRequestSchema,
  AdminListUsersResponseSchema,
} from '#schema/vorlane/operations/v1/admin_user_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../ground/accessToken.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { offsetPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import { accountsOf, subjectOf } from '../signin/accounts.ts';
import { accountMessage } from '../signin/users.ts';
import { memoryOf } from '../assistant/memory.ts';
import { Administrators } from './administrators.ts';
import { summaryOf } from './userSummary.ts';

/** The users of the service. */
export const adminUsers: Family = (ground) => {
  const { state } = ground;
  const administrators = new Administrators(state);

  function list(asked: Asked) {
    const { query, page: wanted } = read(AdminListUsersRequestSchema, asked);
    const found = accountsOf(state)
      .all()
      .filter((account) =>
        [account.username, subjectOf(account, 'email'), subjectOf(account, 'phone')].some((text) =>
          text?.toLowerCase().includes(query.toLowerCase()),
        ),
      );
    const { page, pageInfo } = offsetPage(found, wanted);
    const users = page.map((account) => summaryOf(ground, asked, account));
    return reply(AdminListUsersResponseSchema, { users, pageInfo });
  }

  function accountOf({ params }: Asked) {
    const account = accountsOf(state).get(params.id!);
    if (account) return account;
    throw new Refusal(404, 'ACCOUNT_NOT_FOUND', 'There is no such user');
  }

  function impersonate(asked: Asked) {
    const { reason } = asked.body;
    if (!reason) throw new Refusal(400, 'INVALID_ARGUMENT', 'It needs a reason');
    const account = accountOf(asked);
    const held = administrators.permissionsOf(asked.uid);
    if (administrators.permissionsOf(account.id).some((code) => !held.includes(code)))
      throw new Refusal(403, 'ADMIN_ACCESS_DENIED', 'They may do more than you');
    administrators.note(asked.uid, account.id, 'user.impersonate', '', String(reason));
    const granted = reply(AdminImpersonateResponseSchema, {
      accessToken: issueAccessToken(state, { uid: account.id, actor: asked.uid }),
      expiresIn: BigInt(accessTokenSeconds),
      user: accountMessage(asked, account),
    });
    return { ...granted, isSecret: true };
  }

  /** What the service remembers of a user is what they told the assistant. */
  function audit(asked: Asked) {
    const { id } = accountOf(asked);
    administrators.note(asked.uid, id, 'user.memory.export', '', asked.query.get('reason') ?? '');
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
