/*
 * Runs the clients `adminAccessApi` and `adminApi` against a test service, and checks both
 * directions: the request that a call sends, and the record that a reply becomes. A test usually
 * sets a reply with `service.script`, makes the call, and then looks at its result or at
 * `service.requests`. The tests share the administrator's tokens, so a test that signs in another
 * user must restore them. They also rely on the reset before each test, which clears the recorded
 * requests.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { adminAccessApi } from '#models/admin/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { adminApi } from './api.ts';

/** Matches the idempotency key of a new request. */
const newKey = { key: expect.any(String) as string };

// The tokens stay valid after `service.reset`, so signing in once is enough.
beforeAll(async () => storeTokens(await service.signIn('admin@example.com')));
beforeEach(() => service.reset());

/**
 * The id contains a slash, so the update must send it as `a%2Fb`. Unencoded, it would split into
 * two segments of the path.
 */
const role = {
  id: 'a/b',
  name: 'Support',
  description: 'Helps',
  preset: false,
  active: true,
  permissions: ['feedback.handle'],
  members: 0,
  version: '1',
};
/**
 * The form of `role` in a request body. `preset`, `members` and `version` must not be sent. The
 * version that an update expects comes from its second argument, so the table below shows '7' and
 * not the '1' of the role.
 */
const sentRole = {
  roleId: 'a/b',
  name: 'Support',
  description: 'Helps',
  active: true,
  permissionCodes: ['feedback.handle'],
};
/**
 * The calls for metrics put the days into the query unchanged, so these needn't be real dates.
 */
const days = { start_day: 'a', end_day: 'b' };
const conference = {
  slug: 'small-harbours',
  name: 'Small harbours',
  time_zone: 'Europe/Lisbon',
  starts_on: '2027-05-04',
  ends_on: '2027-05-05',
  organizer_user_id: 7,
  additional_administrator_user_ids: [8],
};
/**
 * A day is sent as midnight in UTC, whatever the time zone of the conference: Lisbon is an hour
 * ahead of UTC in May, but '2027-05-04' still becomes `2027-05-04T00:00:00Z`. The user ids become
 * strings, because protobuf writes 64-bit integers that way in JSON.
 */
const sentConference = {
  slug: 'small-harbours',
  name: 'Small harbours',
  timeZone: 'Europe/Lisbon',
  startsOn: '2027-05-04T00:00:00Z',
  endsOn: '2027-05-05T00:00:00Z',
  organizerUserId: '7',
  additionalAdministrators: { userIds: ['8'] },
};
/**
 * The empty description and image address are missing from the expected body below, because
 * protobuf leaves default values out of its JSON. The version isn't sent inside the theme, but
 * beside it as `expectedVersion`.
 */
const theme = {
  theme_id: 'dusk',
  name: 'Dusk',
  description: '',
  sort_order: 2,
  active: true,
  preview_image_url: '',
  version: 3,
};
/**
 * `as const` keeps the type of `status` at the literal 'fulfilled' instead of widening it to
 * `string`.
 */
const fulfillment = {
  reward_claim_id: 'c',
  status: 'fulfilled',
  note: 'Sent',
  expected_version: 2,
} as const;

// A row holds the expected request, the call, and the expected body, which is `{}` if left out.
// The request is written as method, path and query parameters, separated by spaces, and the order
// of the parameters counts. Routes differ in how they treat empty values: the list of users sends
// `query=`, but deleting a role with version 0 sends no `expected_version`, and the status
// 'unspecified' isn't sent either. Times are converted to UTC, so `2026-03-01T08:00:00+08:00` is
// sent as `2026-03-01T00:00:00.000Z`.
test.each<[string, () => Promise<unknown>, object?]>([
  ['GET /admin/access/me', () => adminAccessApi.getMyAdminAccess()],
  ['GET /admin/access/permissions', () => adminAccessApi.listAdminPermissions()],
  ['GET /admin/access/roles page.limit=100', () => adminAccessApi.listAdminRoles()],
  [
    'GET /admin/access/roles query=sup page.limit=100 page.page_token=1-2',
    () => adminAccessApi.listAdminRoles('sup', '1-2'),
  ],
  ['GET /admin/access/roles/a', () => adminAccessApi.getAdminRole('a')],
  [
    'POST /admin/access/roles',
    () => adminAccessApi.createAdminRole(role, 'key'),
    { role: sentRole, idempotency: { key: 'key' } },
  ],
  [
    'PUT /admin/access/roles/a%2Fb',
    () => adminAccessApi.updateAdminRole(role, '7'),
    { role: sentRole, expectedVersion: '7' },
  ],
  ['DELETE /admin/access/roles/a role_id=a', () => adminAccessApi.deleteAdminRole('a', 0)],
  [
    'DELETE /admin/access/roles/a role_id=a expected_version=7',
    () => adminAccessApi.deleteAdminRole('a', '7'),
  ],
  [
    'GET /admin/access/principals query=Sam page.limit=50',
    () => adminAccessApi.listAdminPrincipals('Sam'),
  ],
  ['GET /admin/access/principals/7', () => adminAccessApi.getAdminPrincipalAccess(7)],
  [
    'PUT /admin/access/principals/7',
    () => adminAccessApi.setAdminPrincipalAccess(7, ['a'], true, 2, 'Left'),
    { userId: '7', roleIds: ['a'], suspended: true, expectedVersion: '2', reason: 'Left' },
  ],
  [
    'GET /admin/access/audit-events actor_user_id=0 subject_user_id=0 action= page.limit=50 page.page_token=',
    () => adminAccessApi.listAdminAuditEvents(),
  ],
  [
    'GET /admin/access/audit-events actor_user_id=0 subject_user_id=0 action= start_time=2026-03-01T00:00:00.000Z page.limit=50 page.page_token=',
    () => adminAccessApi.listAdminAuditEvents({ start: '2026-03-01T08:00:00+08:00' }),
  ],
  [
    'GET /admin/feedback status=FEEDBACK_STATUS_HANDLING page.offset=0 page.limit=50',
    () => adminApi.adminListFeedback({ status: 'HANDLING' }),
  ],
  [
    'POST /admin/feedback/7:update',
    () => adminApi.adminUpdateFeedback(7, 'HANDLING'),
    { status: 'FEEDBACK_STATUS_HANDLING', handle_note: '' },
  ],
  ['GET /admin/invites unused_only=false offset=0 limit=50', () => adminApi.adminListInviteCodes()],
  [
    'POST /admin/invites:batchCreate',
    () => adminApi.adminCreateInviteCodes({ count: 2 }),
    { count: 2, note: '' },
  ],
  ['POST /admin/invites/A1:revoke', () => adminApi.adminRevokeInviteCode('A1'), {}],
  ['GET /admin/users query= page.offset=0 page.limit=50', () => adminApi.adminListUsers()],
  [
    'POST /admin/users/7:impersonate',
    () => adminApi.adminImpersonate(7, 'They asked for help'),
    { reason: 'They asked for help' },
  ],
  ['GET /admin/metrics/overview', () => adminApi.adminGetBusinessMetricsOverview()],
  [
    'GET /admin/metrics/daily start_day=a end_day=b',
    () => adminApi.adminListBusinessMetricsDaily(days),
  ],
  [
    'GET /admin/metrics/retention start_day=a end_day=b',
    () => adminApi.adminGetBusinessMetricsRetention(days),
  ],
  [
    'GET /admin/metrics/account-closures start_day=a end_day=b offset=0 limit=50',
    () => adminApi.adminListBusinessAccountClosures({ ...days, limit: undefined }),
  ],
  [
    'GET /admin/metrics/referrals start_day=a end_day=b offset=0 limit=50',
    () => adminApi.adminListBusinessReferralRegistrations(days),
  ],
  [
    'GET /admin/metrics/dashboard start_day=a end_day=b device_platforms[]=ios',
    () => adminApi.adminGetBusinessMetricsDashboard({ ...days, device_platforms: ['ios'] }),
  ],
  [
    'POST /admin/metrics/store-downloads:import',
    () => adminApi.adminImportBusinessStoreDownloads([{ day: 'a' }]),
    { items: [{ day: 'a' }] },
  ],
  ['GET /admin/conferences', () => adminApi.adminListConferences()],
  ['POST /admin/conferences', () => adminApi.adminCreateConference(conference), sentConference],
  [
    'POST /admin/conferences/5:update',
    () => adminApi.adminUpdateConference(5, { ...conference, status: 'published' }, '2'),
    {
      ...sentConference,
      conferenceId: '5',
      expectedEtag: '2',
      status: 'CONFERENCE_STATUS_PUBLISHED',
    },
  ],
  ['GET /admin/themes includeInactive=true', () => adminApi.adminListThemes()],
  ['GET /admin/themes', () => adminApi.adminListThemes(false)],
  [
    'PUT /admin/themes/dusk',
    () => adminApi.adminUpsertTheme(theme),
    {
      theme: { themeId: 'dusk', name: 'Dusk', sortOrder: 2, active: true },
      expectedVersion: '3',
    },
  ],
  ['GET /admin/growth/programs page.limit=100', () => adminApi.adminListGrowthPrograms()],
  [
    'GET /admin/growth/programs includeArchived=true page.limit=100 page.page_token=1-2',
    () => adminApi.adminListGrowthPrograms(true, '1-2'),
  ],
  [
    'GET /admin/growth/programs/p/versions/2:impact programId=p version=2',
    () => adminApi.adminGetGrowthPublishImpact('p', 2),
  ],
  [
    'POST /admin/growth/programs/p:publish',
    () => adminApi.adminPublishGrowthProgram('p', 2, 'valid', '2030-12-31'),
    {
      programId: 'p',
      expectedVersion: '2',
      effectiveAt: '2030-12-31T00:00:00Z',
      validationToken: 'valid',
      idempotency: newKey,
    },
  ],
  [
    'POST /admin/growth/programs/p:archive',
    () => adminApi.adminArchiveGrowthProgram('p', 2),
    { programId: 'p', expectedVersion: '2', idempotency: newKey },
  ],
  ['GET /admin/growth/metrics programId=p', () => adminApi.adminGetGrowthMetrics('p')],
  [
    'GET /admin/growth/referrals inviterUserId=7 page.limit=100',
    () => adminApi.adminListGrowthReferrals({ inviter_user_id: 7 }),
  ],
  [
    'POST /admin/growth/referrals/r:freeze',
    () => adminApi.adminFreezeGrowthReferral('r', true, 'Fraud', 2),
    {
      referralId: 'r',
      freeze: true,
      reason: 'Fraud',
      expectedVersion: '2',
      idempotency: newKey,
    },
  ],
  ['GET /admin/growth/ledger userId=7 page.limit=100', () => adminApi.adminListGrowthLedger(7)],
  [
    'POST /admin/growth/users/7:adjust-xp',
    () => adminApi.adminAdjustUserXp(7, -60, 'A mistake', 'key'),
    { userId: '7', xpDelta: '-60', reason: 'A mistake', idempotency: { key: 'key' } },
  ],
  [
    'GET /admin/growth/reward-claims status=REWARD_CLAIM_STATUS_PENDING_FULFILLMENT page.limit=100',
    () => adminApi.adminListGrowthRewardClaims({ status: 'pending_fulfillment' }),
  ],
  [
    'GET /admin/growth/reward-claims page.limit=100',
    () => adminApi.adminListGrowthRewardClaims({ status: 'unspecified' }),
  ],
  [
    'POST /admin/growth/reward-claims/c:fulfill',
    () => adminApi.adminUpdateGrowthRewardFulfillment(fulfillment),
    {
      rewardClaimId: 'c',
      status: 'REWARD_CLAIM_STATUS_FULFILLED',
      note: 'Sent',
      expectedVersion: '2',
      idempotency: newKey,
    },
  ],
  [
    'GET /admin/growth/outbox/dead-letters type=GROWTH_OUTBOX_EVENT_TYPE_REFERRAL page.limit=100',
    () => adminApi.adminListGrowthOutboxDeadLetters('referral'),
  ],
  [
    'POST /admin/growth/outbox/e:retry',
    () => adminApi.adminRetryGrowthOutbox('moment', 'e', 'Mended'),
    {
      type: 'GROWTH_OUTBOX_EVENT_TYPE_MOMENT',
      eventId: 'e',
      reason: 'Mended',
      idempotency: newKey,
    },
  ],
])('sends %s', async (expected, ask, expectedBody = {}) => {
  // An error is enough, because this test looks only at the request.
  await service.script('* /admin/*', { status: 404 });
  // Without the `catch`, the failed reply would end the test before the request is compared.
  await ask().catch(() => {});
  // If the call failed before sending anything, there is no last request and the destructuring
  // throws. An error swallowed above therefore can't make the test pass.
  const { call, query, body } = (await service.requests()).at(-1)!;
  // An empty value keeps its equals sign, so `query` with an empty string becomes `query=` and
  // differs from a parameter that wasn't sent.
  const parameters = Object.entries(query).map((pair) => pair.join('='));
  expect([call, ...parameters].join(' ')).toBe(expected);
  // Rows without a body expect `{}` as well, so this comparison doesn't distinguish a missing body
  // from an empty one.
  expect(body).toEqual(expectedBody);
});

test('returns the permissions of an administrator, and rejects other users', async () => {
  // No reply is scripted here, so the service answers according to the tokens that are stored at
  // the time.
  const access = await adminAccessApi.getMyAdminAccess();
  expect(access).toMatchObject({ username: 'Admin', superAdmin: true, canAccess: true });
  expect(access.permissions).toContain('conference.speaker.update');
  // Without an address, `signIn` returns the tokens of a user who isn't an administrator. Storing
  // them replaces the administrator's tokens for the calls that follow.
  storeTokens(await service.signIn());
  await expect(adminAccessApi.getMyAdminAccess()).rejects.toMatchObject({
    response: { status: 403 },
  });
  // `beforeAll` doesn't run again, so the tests below need the administrator's tokens back.
  storeTokens(await service.signIn('admin@example.com'));
});

test('reads a conference with its administrators', async () => {
  // The reply nests twice: the inner `conference` holds the conference itself, and the outer one
  // adds the people who run it.
  const body = {
    conference: {
      conference: { conferenceId: '5', slug: 'small-harbours', etag: '2' },
      organizerUserId: '7',
      organizerEmail: 'sam@example.com',
      additionalAdministrators: [{ userId: '8', username: 'Ann' }],
    },
  };
  await service.script('POST /admin/conferences', { status: 200, body });
  // The ids change from strings to numbers, but the etag stays a string. The reply has no status,
  // so the record gets 'draft'. The missing phone and email become undefined and not empty
  // strings.
  expect(await adminApi.adminCreateConference(conference)).toMatchObject({
    conference: { conference_id: 5, slug: 'small-harbours', status: 'draft', etag: '2' },
    organizer_user_id: 7,
    organizer_email: 'sam@example.com',
    organizer_phone: undefined,
    additional_administrators: [{ user_id: 8, username: 'Ann', email: undefined }],
  });
});

/**
 * A program in the JSON of the service, which the test below expects to be sent back unchanged.
 * Numbers with 64 bits are strings, such as `requiredXp`, and smaller ones are plain, such as
 * `targetCount`. Protobuf leaves default values out of its JSON, so the fields given here have
 * other values; an added empty string or zero could be missing from the sent body. Each task and
 * reward carries only the settings that belong to its kind, for example `validMoment` or
 * `manualCash`.
 */
const program = {
  programId: 'p',
  version: '2',
  status: 'GROWTH_PROGRAM_STATUS_PUBLISHED',
  effectiveAt: '2026-01-01T00:00:00Z',
  levels: [{ level: 1, name: 'Seed', requiredXp: '50', active: true }],
  tasks: [
    {
      taskId: 'moment',
      kind: 'GROWTH_TASK_KIND_VALID_MOMENT',
      period: 'GROWTH_TASK_PERIOD_DAILY',
      xpReward: '15',
      tiers: [{ tier: 1, targetCount: 3, xpReward: '20' }],
      validMoment: { minDurationSeconds: 10 },
    },
    {
      taskId: 'friend',
      kind: 'GROWTH_TASK_KIND_REFERRAL_QUALIFIED',
      referral: { recipient: 'GROWTH_REWARD_RECIPIENT_BOTH' },
    },
  ],
  rewards: [
    {
      rewardId: 'voucher',
      type: 'GROWTH_REWARD_TYPE_MANUAL_CASH',
      manualCash: { amountCents: '500', currency: 'EUR', fulfillmentNote: 'By mail' },
    },
    { rewardId: 'dusk', type: 'GROWTH_REWARD_TYPE_THEME_GRANT', themeGrant: { themeId: 'dusk' } },
  ],
  levelRewards: [{ bindingId: 'first', level: 1, rewardId: 'voucher', claimRequired: true }],
};

/**
 * Returns the record that the client makes of `program`, so that the tests start from what the
 * application would really hold.
 */
async function readProgram() {
  const body = { programs: [program] };
  await service.script('GET /admin/growth/programs', { status: 200, body });
  const { items } = await adminApi.adminListGrowthPrograms();
  // Removes the request for the list. One caller compares the complete list of requests, and
  // another expects none at all.
  await service.reset();
  return items[0]!;
}

test('sends a growth program back as the service has sent it', async () => {
  const record = await readProgram();
  // Answers both the creation and the update. The validation needs its own script further down,
  // because its reply has another form.
  await service.script('* /admin/growth/*', { status: 200, body: { program } }, 2);
  // The reply contains the same program that was listed before, so reading it must give an equal
  // record.
  expect(await adminApi.adminCreateGrowthProgram(record)).toEqual(record);
  await adminApi.adminUpdateGrowthProgram(record);
  const validation = { valid: true, validationToken: 'token' };
  await service.script('POST /admin/growth/*', { status: 200, body: { validation } });
  expect(await adminApi.adminValidateGrowthProgram(record)).toMatchObject({
    valid: true,
    validation_token: 'token',
  });
  // Reduces the requests to the two properties compared below, because `toEqual` would fail on
  // further ones such as `query`.
  const sent = (await service.requests()).map(({ call, body }) => ({ call, body }));
  // `program` is the original JSON, so a field that is lost or changed between reading and sending
  // fails here. The update takes `expectedVersion` from the version of the record. The creation
  // sends none, and the validation sends no idempotency key either.
  expect(sent).toEqual([
    { call: 'POST /admin/growth/programs', body: { program, idempotency: newKey } },
    {
      call: 'PUT /admin/growth/programs/p',
      body: { program, expectedVersion: '2', idempotency: newKey },
    },
    { call: 'POST /admin/growth/programs:validate', body: { program } },
  ]);
});

// Each row has one value that can't be put into a request: 'soon' is not a time, '31.12.2030'
// isn't in ISO form, the etag is empty, and 0.5 is not an integer. The table of requests above
// shows the accepted form of the date, '2030-12-31'.
test.each<[string, () => Promise<unknown>]>([
  ['the time of an audit event', () => adminAccessApi.listAdminAuditEvents({ end: 'soon' })],
  [
    'the start of a program',
    () => adminApi.adminPublishGrowthProgram('p', 2, 'valid', '31.12.2030'),
  ],
  ['a missing etag of a conference', () => adminApi.adminUpdateConference(5, conference, '')],
  [
    'half a point',
    async () => {
      // This does send a request, but `readProgram` resets the service afterwards, so the count
      // below is still zero.
      const record = await readProgram();
      // Copies the level and changes just this number, so that nothing else in the program can
      // cause the error.
      const levels = [{ ...record.levels[0]!, required_xp: 0.5 }];
      return adminApi.adminUpdateGrowthProgram({ ...record, levels });
    },
  ],
])('rejects %s before a request is sent', async (_, ask) => {
  // The call must return a promise that rejects. An error thrown directly by `ask()` would escape
  // before `expect` receives anything, and the test would fail.
  await expect(ask()).rejects.toThrow();
  // Without this check, a row would also pass if the request was sent and the service refused it.
  expect(await service.requests()).toHaveLength(0);
});

// A row holds the title, the route, the body of the reply, the call, and a part of the expected
// message. One bad entry is enough to reject a whole list, as the second role shows. The count
// 9007199254740993 is two above the largest safe integer; as a JavaScript number it would silently
// become 9007199254740992, so the client must fail instead.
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
  // The status is 200, so the error has to come from the client's own checks of the body.
  await service.script(call, { status: 200, body });
  // With a string, `toThrow` accepts any message that contains it.
  await expect(ask()).rejects.toThrow(problem);
});

test('fills in zero for missing numbers, and a default for missing enum values', async () => {
  // `call` is the last part of the path, so 'overview' sets the reply for
  // `/admin/metrics/overview`.
  const answer = (call: string, body: object) =>
    service.script(`GET /admin/metrics/${call}`, { status: 200, body });
  // This is the largest safe integer, so it must still be accepted. It is sent as a string, like
  // other 64-bit numbers.
  await answer('overview', { overview: { registered_users: '9007199254740991' } });
  const overview = await adminApi.adminGetBusinessMetricsOverview();
  // The reply has no `online` part, but the record still gets one, with zero users and no time.
  expect(overview).toMatchObject({
    registered_users: Number.MAX_SAFE_INTEGER,
    online: { realtime_users: 0, captured_at: undefined },
  });

  const days = { start_day: '2026-03-01', end_day: '2026-03-02' };
  // The first section lacks its own name, and its metric lacks the unit and the coverage. The
  // second gives its section as a number, which the JSON form of protobuf allows for an enum, and
  // has no metrics.
  await answer('dashboard', { sections: [{ metrics: [{ metric: 'taps' }] }, { section: 7 }] });
  // Only the missing section falls back to 'user_acquisition'. The number 7 is translated to its
  // own word, and the missing metrics become an empty list.
  expect(await adminApi.adminGetBusinessMetricsDashboard(days)).toMatchObject([
    { section: 'user_acquisition', metrics: [{ unit: 'count', coverage: 'partial' }] },
    { section: 'ui_experience', metrics: [] },
  ]);

  await answer('account-closures', { items: [{ metric_account_id: 'a' }], total: '1' });
  // The total arrives as '1' and must become a number. The missing closing time becomes an empty
  // string, unlike `captured_at` above, which is undefined.
  expect(await adminApi.adminListBusinessAccountClosures(days)).toMatchObject({
    items: [{ metric_account_id: 'a', closed_at: '' }],
    total: 1,
  });
});

test('reads the error of a refused export as JSON, although the request expects a file', async () => {
  const refusal = { code: 'NOT_NOW', message: 'Later' };
  await service.script('GET /admin/users/*', { status: 409, body: refusal });
  // `data` must be the parsed object, so that a caller can read the code and the message of the
  // refusal.
  await expect(adminApi.adminExportKGMemoryAudit(1)).rejects.toMatchObject({
    response: { status: 409, data: refusal },
  });
  await service.script('GET /admin/users/*', { status: 200, body: { userId: 1 } });
  // A successful reply isn't parsed: the call returns the file, and the test reads its text to
  // look inside.
  const file = await adminApi.adminExportKGMemoryAudit(1);
  expect(JSON.parse(await file.text())).toMatchObject({ userId: 1 });
});
