import type { User } from '#features/account/user/user.ts';
import { toUser } from '#features/account/user/userMessages.ts';
import { AdminImpersonateResponseSchema } from '#schema/vorlane/operations/v1/admin_impersonation_pb.ts';
import {
  AdminListUsersResponseSchema,
  type AdminUserSummary,
} from '#schema/vorlane/operations/v1/admin_user_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { toCountedList } from './countedList.ts';

export interface AdminUserRecord {
  id: number;
  username: string;
  phone?: string;
  email?: string;
  avatar_url?: string;
  created_at?: string;
  moment_count: number;
  last_active_at?: string;
}

/** A token with which an administrator can act as another user for a limited time. */
export interface ImpersonationGrant {
  access_token: string;
  /** Lifetime of the token, in seconds. */
  expires_in: number;
  user: User;
}

const mapAdminUser = (user: AdminUserSummary): AdminUserRecord => ({
  id: toSafeInteger(user.id, 'id'),
  username: user.username,
  phone: user.phone || undefined,
  email: user.email || undefined,
  avatar_url: user.avatarUrl || undefined,
  created_at: timestampToIso(user.createdAt),
  moment_count: user.momentCount,
  last_active_at: timestampToIso(user.lastActiveAt),
});

interface UserFilter {
  query?: string;
  offset?: number;
  limit?: number;
}

export const adminListUsers = ({ query = '', offset = 0, limit = 50 }: UserFilter = {}) =>
  apiCall('GET', '/admin/users', {
    // Use a list of pairs, because it keeps an empty `query`. An object would leave it out.
    query: [
      ['query', query],
      ['page.offset', String(offset)],
      ['page.limit', String(limit)],
    ],
    reply: AdminListUsersResponseSchema,
    read({ users, pageInfo }) {
      const { items, total } = toCountedList(users.map(mapAdminUser), pageInfo);
      return { users: items, total };
    },
  });

export const adminImpersonate = (userId: number, reason: string) =>
  apiCall('POST', path`/admin/users/${userId}:impersonate`, {
    body: { reason },
    reply: AdminImpersonateResponseSchema,
    read: ({ accessToken, expiresIn, user }): ImpersonationGrant => ({
      access_token: requirePart(accessToken, 'access token'),
      expires_in: toSafeInteger(expiresIn, 'expires_in'),
      user: toUser(requirePart(user, 'user')),
    }),
  });

/**
 * Returns a file with everything that the service remembers about a user. There is no timeout, because the service may
 * need long to create the file.
 */
export async function adminExportKGMemoryAudit(
  userId: number,
  includeSuperseded = true,
  reason = '',
): Promise<Blob> {
  const { data } = await apiClient.get<Blob>(path`/admin/users/${userId}/kg-memory-audit`, {
    query: [
      ['include_superseded', String(includeSuperseded)],
      ['reason', reason],
    ],
    responseType: 'blob',
    timeoutMs: 0,
  });
  return data;
}
