import { beforeAll, beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { adminAccessApi } from '#records/admin/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { adminApi } from './api.ts';

beforeAll(async () => storeTokens(await service.signIn('admin@example.com')));
beforeEach(() => service.reset());

/** What the service was asked last. */
async function lastQuery(): Promise<string> {
  const asked = await service.requests();
  const pairs = Object.entries(asked.at(-1)!.query);
  return pairs.map((pair) => pair.join('=')).join('&');
}

test.each<[string, () => Promise<unknown>, string]>([
  ['roles', () => adminAccessApi.listAdminRoles(), 'page.limit=100'],
  [
    'some roles',
    () => adminAccessApi.listAdminRoles('sup', '1-2'),
    'query=sup&page.limit=100&page.page_token=1-2',
  ],
  [
    'all that was done',
    () => adminAccessApi.listAdminAuditEvents(),
    'actor_user_id=0&subject_user_id=0&action=&page.limit=50&page.page_token=',
  ],
  [
    'what was done since',
    () => adminAccessApi.listAdminAuditEvents({ start: '2026-03-01T08:00:00+08:00' }),
    'actor_user_id=0&subject_user_id=0&action=&start_time=2026-03-01T00:00:00.000Z&page.limit=50&page.page_token=',
  ],
  [
    'feedback',
    () => adminApi.adminListFeedback({ status: 'HANDLING' }),
    'status=FEEDBACK_STATUS_HANDLING&page.offset=0&page.limit=50',
  ],
  ['invites', () => adminApi.adminListInviteCodes(), 'unused_only=false&offset=0&limit=50'],
  ['users', () => adminApi.adminListUsers(), 'query=&page.offset=0&page.limit=50'],
  ['figures', () => adminApi.adminGetBusinessMetricsOverview(), ''],
  [
    'closed accounts',
    () => adminApi.adminListBusinessAccountClosures({ start_day: 'a', end_day: 'b' }),
    'offset=0&limit=50&start_day=a&end_day=b',
  ],
  ['themes', () => adminApi.adminListThemes(), 'includeInactive=true'],
  ['offered themes', () => adminApi.adminListThemes(false), ''],
])('%s are asked for in the words of the service', async (_, list, query) => {
  await list();
  expect(await lastQuery()).toBe(query);
});

test('an administrator knows what they may do, and others that they may not', async () => {
  const access = await adminAccessApi.getMyAdminAccess();
  expect(access).toMatchObject({ username: 'Admin', superAdmin: true, canAccess: true });
  expect(access.permissions).toContain('conference.speaker.update');
  storeTokens(await service.signIn());
  await expect(adminAccessApi.getMyAdminAccess()).rejects.toMatchObject({
    response: { status: 403 },
  });
  storeTokens(await service.signIn('admin@example.com'));
});

test('a conference is made as a draft, and changed only by who knows it as it is', async () => {
  const { users } = await adminApi.adminListUsers({ query: 'sam@example.com' });
  const input = {
    slug: 'small-harbours',
    name: 'Small harbours',
    time_zone: 'Europe/Lisbon',
    starts_on: '2027-05-04',
    ends_on: '2027-05-05',
    organizer_user_id: users[0]!.id,
    additional_administrator_user_ids: [],
  };
  const { conference } = await adminApi.adminCreateConference(input);
  expect(conference).toMatchObject({ slug: 'small-harbours', status: 'draft' });
  const publish = (etag: string) =>
    adminApi.adminUpdateConference(
      conference.conference_id,
      { ...input, status: 'published' },
      etag,
    );
  await expect(publish('')).rejects.toThrow();
  expect((await publish(conference.etag)).conference.status).toBe('published');
  await expect(publish(conference.etag)).rejects.toMatchObject({ response: { status: 409 } });
});

test('what was done is not asked for with a time that is none', async () => {
  await expect(adminAccessApi.listAdminAuditEvents({ end: 'soon' })).rejects.toThrow(RangeError);
  expect(await service.requests()).toHaveLength(0);
});

test('a role that an answer leaves half said is no role', async () => {
  const body = { roles: [{ role_id: 'a', name: 'A' }, { role_id: 'b' }] };
  await service.script('GET /admin/access/roles', { status: 200, body });
  await expect(adminAccessApi.listAdminRoles()).rejects.toThrow('Invalid admin role');
});

test('a refused export says why, though a file was asked for', async () => {
  const refusal = { code: 'NOT_NOW', message: 'Later' };
  await service.script('GET /admin/users/*', { status: 409, body: refusal });
  await expect(adminApi.adminExportKGMemoryAudit(1)).rejects.toMatchObject({
    response: { status: 409, data: refusal },
  });
  const file = await adminApi.adminExportKGMemoryAudit(1);
  expect(JSON.parse(await file.text())).toMatchObject({ userId: 1 });
});
