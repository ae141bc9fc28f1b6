/*
 * Lists, creates and revokes invite codes for administrators. All three calls convert codes with
 * `mapInviteCode`, so a code looks the same whether it was listed, just created or just revoked.
 */
import {
  AdminCreateInviteCodesResponseSchema,
  AdminListInviteCodesResponseSchema,
  AdminRevokeInviteCodeResponseSchema,
  type InviteCode,
} from '#schema/vorlane/operations/v1/invite_code_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { toCountedList } from './countedList.ts';

/** A code with which one person can register. */
export interface InviteCodeRecord {
  code: string;
  note: string;
  created_by?: number;
  created_at?: string;
  expires_at?: string;
  used_by?: number;
  used_at?: string;
  revoked_at?: string;
}

/**
 * A user ID of 0 means that no user is set, and `||` turns it into undefined: 0 gives undefined,
 * while 7 stays 7.
 */
const mapInviteCode = (invite: InviteCode): InviteCodeRecord => ({
  code: invite.code,
  note: invite.note,
  created_by: toSafeInteger(invite.createdBy, 'created_by') || undefined,
  created_at: timestampToIso(invite.createdAt),
  expires_at: timestampToIso(invite.expiresAt),
  used_by: toSafeInteger(invite.usedBy, 'used_by') || undefined,
  used_at: timestampToIso(invite.usedAt),
  revoked_at: timestampToIso(invite.revokedAt),
});

interface InviteFilter {
  unusedOnly?: boolean;
  offset?: number;
  limit?: number;
}

export const adminListInviteCodes = ({
  unusedOnly = false,
  offset = 0,
  limit = 50,
}: InviteFilter = {}) =>
  apiCall('GET', '/admin/invites', {
    query: { unused_only: unusedOnly, offset, limit },
    reply: AdminListInviteCodesResponseSchema,
    read({ codes, pageInfo }) {
      // `toCountedList` names its list `items`, while callers of this function get it as `codes`.
      // If the reply has three codes and no page information, the total is 3.
      const { items, total } = toCountedList(codes.map(mapInviteCode), pageInfo);
      return { codes: items, total };
    },
  });

interface InviteOrder {
  count: number;
  note?: string;
  /** A time such as "2026-03-01T08:00:00Z". */
  expires_at?: string;
}

/**
 * `expires_at` is sent as the text given, without being parsed or checked here.
 */
export const adminCreateInviteCodes = ({ count, note = '', expires_at }: InviteOrder) =>
  apiCall('POST', '/admin/invites:batchCreate', {
    body: { count, note, expires_at },
    reply: AdminCreateInviteCodesResponseSchema,
    // Returns a plain array without a total, unlike the list call.
    read: ({ codes }) => codes.map(mapInviteCode),
  });

export const adminRevokeInviteCode = (code: string) =>
  apiCall('POST', path`/admin/invites/${code}:revoke`, {
    body: {},
    reply: AdminRevokeInviteCodeResponseSchema,
    // The reply's `code` is a whole invite and not a text. Keeping the reply in `revoked` avoids
    // hiding the `code` parameter.
    read: (revoked) => mapInviteCode(requirePart(revoked.code, 'invite code')),
  });
