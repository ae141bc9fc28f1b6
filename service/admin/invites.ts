import { randomBytes } from 'node:crypto';
import { timestampDate } from '@bufbuild/protobuf/wkt';
import {
  AdminCreateInviteCodesRequestSchema,
  AdminCreateInviteCodesResponseSchema,
  AdminListInviteCodesResponseSchema,
  AdminRevokeInviteCodeResponseSchema,
} from '#schema/vorlane/operations/v1/invite_code_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import { offsetPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { type Invite, invitesOf } from '../signin/accounts.ts';
import { Administrators } from './administrators.ts';

const timeOf = (iso?: string) => (iso ? timestampOf(iso) : undefined);

const shown = ([code, invite]: [code: string, invite: Invite]) => ({
  code,
  note: invite.note,
  createdBy: BigInt(invite.createdBy ?? 0),
  createdAt: timeOf(invite.createdAt),
  expiresAt: timeOf(invite.expiresAt),
  revokedAt: timeOf(invite.revokedAt),
});

/** Handles requests for invite codes. Any number of people can register with the same code. */
export const adminInvites: Controller = ({ state }) => {
  const administrators = new Administrators(state);
  const invites = invitesOf(state);

  function list({ query }: ApiRequest) {
    const pageRequest = { offset: Number(query.get('offset')), limit: Number(query.get('limit')) };
    const { page, pageInfo } = offsetPage(invites.entries().reverse(), pageRequest);
    return reply(AdminListInviteCodesResponseSchema, { codes: page.map(shown), pageInfo });
  }

  function make(call: ApiRequest) {
    const { count, note, expiresAt } = read(AdminCreateInviteCodesRequestSchema, call);
    if (count < 1 || count > 1000)
      throw new HttpError(400, 'INVALID_ARGUMENT', 'From 1 to 1000 codes can be made at once');
    const invite = {
      note,
      createdBy: call.uid,
      createdAt: new Date().toISOString(),
      expiresAt: expiresAt && timestampDate(expiresAt).toISOString(),
    };
    const codes = Array.from({ length: count }, () => randomBytes(5).toString('hex').toUpperCase());
    for (const code of codes) invites.put(code, invite);
    return reply(AdminCreateInviteCodesResponseSchema, {
      codes: codes.map((code) => shown([code, invite])),
    });
  }

  function revoke({ params }: ApiRequest) {
    const code = params.code!;
    const invite = invites.get(code);
    if (!invite) throw new HttpError(404, 'INVITE_NOT_FOUND', 'There is no such code');
    const revokedAt = invite.revokedAt ?? new Date().toISOString();
    const revoked = invites.put(code, { ...invite, revokedAt });
    return reply(AdminRevokeInviteCodeResponseSchema, { code: shown([code, revoked]) });
  }

  return {
    calls: [
      administrators.guard(['GET', '/admin/invites', 'user', list], 'invite.manage'),
      administrators.guard(['POST', '/admin/invites:batchCreate', 'user', make], 'invite.manage'),
      administrators.guard(
        ['POST', '/admin/invites/{code}:revoke', 'user', revoke],
        'invite.manage',
      ),
    ],
  };
};
