import { beforeAll, beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { adminAccessApi } from '#models/admin/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { adminApi } from './api.ts';

beforeAll(async () => storeTokens(await service.signIn('admin@example.com')));
beforeEach(() => service.reset());

/** Returns the query of the last request. */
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
    'audit events',
    () => adminAccessApi.listAdminAuditEvents(),
    'actor_user_id=0&subject_user_id=0&action=&page.limit=50&page.page_token=',
  ],
  [
    'audit events since a time',
    () => adminAccessApi.listAdminAuditEvents({ start: '2026-03-01T08:00:00+08:00' }),
    'actor_user_id=0&subject_user_id=0&action=&start_time=2026-03-01T00:00:00.000Z&page.limit=50&page.page_token=',
  ],
  [
    'the deletion of a role',
    () => adminAccessApi.deleteAdminRole('a', 0).catch(() => {}),
    'role_id=a',
  ],
  [
    'the deletion of a known version of a role',
    () => adminAccessApi.deleteAdminRole('a', '7').catch(() => {}),
    'role_id=a&expected_version=7',
  ],
  [
    'feedback',
    () => adminApi.adminListFeedback({ status: 'HANDLING' }),
    'status=FEEDBACK_STATUS_HANDLING&page.offset=0&page.limit=50',
  ],
  ['invites', () => adminApi.adminListInviteCodes(), 'unused_only=false&offset=0&limit=50'],
  ['users', () => adminApi.adminListUsers(), 'query=&page.offset=0&page.limit=50'],
  ['metrics', () => adminApi.adminGetBusinessMetricsOverview(), ''],
  [
    'closed accounts',
    () =>
      adminApi.adminListBusinessAccountClosures({ start_day: 'a', end_day: 'b', limit: undefined }),
    'start_day=a&end_day=b&offset=0&limit=50',
  ],
  ['conferences', () => adminApi.adminListConferences(), ''],
  ['themes', () => adminApi.adminListThemes(), 'includeInactive=true'],
  ['active themes', () => adminApi.adminListThemes(false), ''],
  ['growth programs', () => adminApi.adminListGrowthPrograms(), 'page.limit=100'],
  [
    'archived growth programs, too',
    () => adminApi.adminListGrowthPrograms(true, '1-2'),
    'includeArchived=true&page.limit=100&page.page_token=1-2',
  ],
  ['changes of points', () => adminApi.adminListGrowthLedger(), 'page.limit=100'],
  [
    'rewards that wait to be handed out',
    () => adminApi.adminListGrowthRewardClaims({ status: 'pending_fulfillment' }),
    'status=REWARD_CLAIM_STATUS_PENDING_FULFILLMENT&page.limit=100',
  ],
  [
    'rewards of any status',
    () => adminApi.adminListGrowthRewardClaims({ status: 'unspecified' }),
    'page.limit=100',
  ],
  [
    'growth events that could not be processed',
    () => adminApi.adminListGrowthOutboxDeadLetters('referral'),
    'type=GROWTH_OUTBOX_EVENT_TYPE_REFERRAL&page.limit=100',
  ],
])('sends the expected query for %s', async (_, list, query) => {
  await list();
  expect(await lastQuery()).toBe(query);
});

test('returns the permissions of an administrator, and rejects other users', async () => {
  const access = await adminAccessApi.getMyAdminAccess();
  expect(access).toMatchObject({ username: 'Admin', superAdmin: true, canAccess: true });
  expect(access.permissions).toContain('conference.speaker.update');
  storeTokens(await service.signIn());
  await expect(adminAccessApi.getMyAdminAccess()).rejects.toMatchObject({
    response: { status: 403 },
  });
  storeTokens(await service.signIn('admin@example.com'));
});

test('creates a conference as a draft, and updates it only with the current etag', async () => {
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

test('publishes a program only after its validation, and hands out each reward once', async () => {
  const [current] = (await adminApi.adminListGrowthPrograms()).items;
  const generous = await adminApi.adminCreateGrowthProgram({
    ...current!,
    levels: current!.levels.map((level) => ({ ...level, required_xp: 0 })),
  });
  const impact = await adminApi.adminGetGrowthPublishImpact(generous.program_id, generous.version);
  const claimed = current!.level_rewards.filter(({ claim_required }) => claim_required);
  expect(impact.new_claimable_rewards).toBe(claimed.length * impact.affected_users);

  const reward = {
    ...current!.rewards[0]!,
    reward_id: 'voucher',
    type: 'manual_cash' as const,
    specification: {
      kind: 'manual_cash' as const,
      amount_cents: 500,
      currency: 'EUR',
      fulfillment_note: 'By mail',
    },
  };
  const [binding] = current!.level_rewards;
  const draft = await adminApi.adminCreateGrowthProgram({
    ...current!,
    effective_at: '',
    rewards: [reward],
    level_rewards: [
      { ...binding!, binding_id: 'cash', reward_id: 'voucher', claim_required: false },
    ],
  });
  expect(draft).toMatchObject({ status: 'draft', tasks: current!.tasks, rewards: [reward] });
  const { program_id: id, version } = draft;
  await expect(adminApi.adminPublishGrowthProgram(id, version, '')).rejects.toThrow();
  const { validation_token: token } = await adminApi.adminValidateGrowthProgram(draft);
  await expect(
    adminApi.adminPublishGrowthProgram(id, version, token, '31.12.2030'),
  ).rejects.toThrow('Not a time');
  const published = await adminApi.adminPublishGrowthProgram(id, version, token);
  expect(published.status).toBe('published');
  const edited = await adminApi.adminUpdateGrowthProgram({ ...published, effective_at: '' });
  expect(edited.effective_at).toBe(published.effective_at);

  // If the newest program is archived, the earlier one takes over. The last one can't be archived.
  const old = (await adminApi.adminListGrowthPrograms()).items.find(
    ({ program_id }) => program_id === current!.program_id,
  )!;
  await adminApi.adminArchiveGrowthProgram(old.program_id, old.version);
  await expect(adminApi.adminArchiveGrowthProgram(id, edited.version)).rejects.toMatchObject({
    response: { status: 409 },
  });

  const { users } = await adminApi.adminListUsers({ query: 'sam@example.com' });
  const userId = users[0]!.id;
  const adjust = () => adminApi.adminAdjustUserXp(userId, 60, 'They helped', 'key');
  expect((await adjust()).level.total_xp).toBe(60);
  expect((await adjust()).level.total_xp).toBe(60);
  await expect(adminApi.adminAdjustUserXp(userId, -61, 'A mistake')).rejects.toThrow();
  const claims = async () =>
    (await adminApi.adminListGrowthRewardClaims({ user_id: userId })).items;
  const [claim] = await claims();
  expect(claim).toMatchObject({ status: 'pending_fulfillment', reward });
  const fulfill = () =>
    adminApi.adminUpdateGrowthRewardFulfillment({
      reward_claim_id: claim!.reward_claim_id,
      status: 'fulfilled',
      note: 'Sent',
      expected_version: claim!.version,
    });
  expect(await fulfill()).toMatchObject({ status: 'fulfilled', fulfillment_note: 'Sent' });
  await expect(fulfill()).rejects.toMatchObject({ response: { status: 409 } });

  await service.reset();
  const half = { ...current!, tasks: [{ ...current!.tasks[0]!, xp_reward: 0.5 }] };
  await expect(adminApi.adminUpdateGrowthProgram(half)).rejects.toThrow(RangeError);
  expect(await service.requests()).toHaveLength(0);
});

test('rejects an invalid time before a request for audit events is sent', async () => {
  await expect(adminAccessApi.listAdminAuditEvents({ end: 'soon' })).rejects.toThrow(RangeError);
  expect(await service.requests()).toHaveLength(0);
});

test.each<[string, string, object, () => Promise<unknown>, string]>([
  [
    'a role without a name',
    'GET /admin/access/roles',
    { roles: [{ role_id: 'a', name: 'A' }, { role_id: 'b' }] },
    () => adminAccessApi.listAdminRoles(),
    'Invalid admin role',
  ],
  [
    'an administrator without an id',
    'GET /admin/access/principals/*',
    { access: { user: { username: 'Sam' } } },
    () => adminAccessApi.getAdminPrincipalAccess(7),
    'Invalid admin access',
  ],
  [
    'an impersonation without an access token',
    'POST /admin/users/*',
    { user: { id: '7' } },
    () => adminApi.adminImpersonate(7, 'They asked for help'),
    'access token is required',
  ],
  [
    'a count beyond the safe integers',
    'GET /admin/metrics/overview',
    { overview: { registered_users: '9007199254740993' } },
    () => adminApi.adminGetBusinessMetricsOverview(),
    '计数 9007199254740993 超出安全整数范围',
  ],
  [
    'a negative number of imported entries',
    'POST /admin/metrics/*',
    { imported: -1 },
    () => adminApi.adminImportBusinessStoreDownloads([]),
    'Invalid API response: imported',
  ],
])('rejects %s', async (_, call, body, ask, problem) => {
  await service.script(call, { status: 200, body });
  await expect(ask()).rejects.toThrow(problem);
});

test('fills in zero for missing numbers, and a default for missing enum values', async () => {
  const answer = (call: string, body: object) =>
    service.script(`GET /admin/metrics/${call}`, { status: 200, body });
  await answer('overview', { overview: { registered_users: '9007199254740991' } });
  const overview = await adminApi.adminGetBusinessMetricsOverview();
  expect(overview).toMatchObject({
    registered_users: Number.MAX_SAFE_INTEGER,
    online: { realtime_users: 0, captured_at: undefined },
  });

  const days = { start_day: '2026-03-01', end_day: '2026-03-02' };
  await answer('dashboard', { sections: [{ metrics: [{ metric: 'taps' }] }, { section: 7 }] });
  expect(await adminApi.adminGetBusinessMetricsDashboard(days)).toMatchObject([
    { section: 'user_acquisition', metrics: [{ unit: 'count', coverage: 'partial' }] },
    { section: 'ui_experience', metrics: [] },
  ]);

  await answer('account-closures', { items: [{ metric_account_id: 'a' }], total: '1' });
  expect(await adminApi.adminListBusinessAccountClosures(days)).toMatchObject({
    items: [{ metric_account_id: 'a', closed_at: '' }],
    total: 1,
  });
});

test('reads the error of a refused export as JSON, although the request expects a file', async () => {
  const refusal = { code: 'NOT_NOW', message: 'Later' };
  await service.script('GET /admin/users/*', { status: 409, body: refusal });
  await expect(adminApi.adminExportKGMemoryAudit(1)).rejects.toMatchObject({
    response: { status: 409, data: refusal },
  });
  const file = await adminApi.adminExportKGMemoryAudit(1);
  expect(JSON.parse(await file.text())).toMatchObject({ userId: 1 });
});
