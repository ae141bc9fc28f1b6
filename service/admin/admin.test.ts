import { afterAll, beforeAll, expect, test } from 'vitest';
import type { SentCode } from '../core/oneTimeCodes.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
let admin = '';
/**
 * Reads `admin` at the moment of the call, so it may be defined before `beforeAll` has fetched the
 * token.
 */
const ask = (call: string, body?: object) => client.ask(call, body, admin);

beforeAll(async () => {
  await client.start();
  admin = (await client.signIn('admin@example.com')).accessToken;
});
afterAll(() => client.stop());

test.each([
  'GET /admin/access/me',
  'GET /admin/access/roles',
  'GET /admin/feedback',
  'GET /admin/invites',
  'GET /admin/metrics/overview',
  'GET /admin/themes',
  'GET /admin/users',
  'POST /admin/users/1:impersonate',
])('%s is for administrators only', async (call) => {
  // Sam holds no role at this point, so each call must end in 403. GET calls are sent without a
  // body.
  expect((await client.ask(call, call.startsWith('POST') ? {} : undefined)).status).toBe(403);
});

test('grants the permissions of a role until the role is taken away', async () => {
  const role = {
    name: 'Support',
    active: true,
    permissionCodes: ['feedback.handle', 'user.impersonate'],
  };
  // Roles need a name: administrators couldn't tell them apart without one.
  expect((await ask('POST /admin/access/roles', { role: { ...role, name: ' ' } })).status).toBe(
    400,
  );
  const made = await ask('POST /admin/access/roles', { role });
  const { roleId } = made.body.role as { roleId: string };
  const sam = (await ask('GET /admin/users?query=sam@example.com')).body.users as { id: string }[];
  const principal = `/admin/access/principals/${sam[0]!.id}`;
  expect((await ask(`PUT ${principal}`, { roleIds: [roleId] })).status).toBe(200);

  // The role holds only `feedback.handle` and `user.impersonate`. So Sam may list feedback, but
  // not roles, which need `access.manage`, nor users, which need `user.read`.
  expect((await client.ask('GET /admin/feedback')).status).toBe(200);
  expect((await client.ask('GET /admin/access/roles')).status).toBe(403);
  expect((await client.ask('GET /admin/users')).status).toBe(403);
  // Administrators mustn't gain permissions by impersonating a user who has more.
  const actAs = async (email: string) => {
    // The lookup runs as administrator, because Sam's role can't list users. Only the
    // impersonation below is Sam's own call.
    const { users } = (await ask(`GET /admin/users?query=${email}`)).body;
    const [{ id }] = users as [{ id: string }];
    return (await client.ask(`POST /admin/users/${id}:impersonate`, { reason: 'Help' })).status;
  };
  // Maud has no permissions that Sam lacks, so acting as her works. The super administrator has
  // more than Sam's two, so that attempt is refused.
  expect([await actAs('maud@example.com'), await actAs('admin@example.com')]).toEqual([200, 403]);
  // This request lacks the current version, as if it were based on outdated data.
  expect((await ask(`PUT ${principal}`, { roleIds: [] })).status).toBe(409);
  // The first PUT raised the version from 0 to 1, so 1 is current here. This also leaves Sam
  // without rights for the tests that follow.
  await ask(`PUT ${principal}`, { roleIds: [], expectedVersion: '1' });
  expect((await client.ask('GET /admin/feedback')).status).toBe(403);
});

test('shows administrators the same picture of a user as the user sees', async () => {
  const picture = { data: 'R0lGODlhAQABAAAAADs=', mimeType: 'image/gif' };
  const { avatarUrl } = (await client.ask('PUT /users/me/avatar', picture)).body;
  expect(avatarUrl).toBeTruthy();
  const { users } = (await ask('GET /admin/users?query=sam@example.com')).body;
  // `toMatchObject` compares the length of arrays too, so this also requires that the query finds
  // exactly one user.
  expect(users).toMatchObject([{ avatarUrl }]);
});

test('lists conferences that have no dates yet', async () => {
  const sam = (await ask('GET /admin/users?query=sam@example.com')).body.users as { id: string }[];
  const about = { slug: 'some-day', name: 'Some day', organizerUserId: sam[0]!.id };
  const made = (await ask('POST /admin/conferences', about)).body.conference as {
    conference: { conferenceId: string; etag: string };
  };
  // The reply wraps the conference in a record with its organizer, hence `conference` twice in the
  // type above.
  const { conferenceId, etag } = made.conference;
  // An update is refused if the slug or the organizer differs from the stored one, so `about` is
  // sent again in full.
  const published = { ...about, status: 'CONFERENCE_STATUS_PUBLISHED', expectedEtag: etag };
  await ask(`POST /admin/conferences/${conferenceId}:update`, published);
  const { body } = await client.ask('GET /conferences');
  expect(body.conferences).toContainEqual(expect.objectContaining({ slug: 'some-day' }));
});

test('keeps a conference in the list when one of its administrators deletes their account', async () => {
  const sam = (await ask('GET /admin/users?query=sam@example.com')).body.users as { id: string }[];
  const { accessToken } = await client.signIn('new@example.com');
  const { id } = (await client.ask('GET /users/me', undefined, accessToken)).body as { id: string };
  await ask('POST /admin/conferences', {
    slug: 'with-help',
    name: 'With help',
    organizerUserId: sam[0]!.id,
    additionalAdministrators: { userIds: [id] },
  });
  // Reads the list anew at each call, so the same function shows the state before and after the
  // account is deleted.
  const helpers = async () => {
    const { body } = await ask('GET /admin/conferences');
    const all = body.conferences as {
      conference: { slug: string };
      additionalAdministrators?: { userId: string }[];
    }[];
    return all.find(({ conference }) => conference.slug === 'with-help')!.additionalAdministrators;
  };
  expect(await helpers()).toMatchObject([{ userId: id, email: 'new@example.com' }]);
  await client.ask('DELETE /users/me', undefined, accessToken);
  // An empty list is left out of the JSON reply, so `undefined` here means no additional
  // administrators. That `find` still returns a record proves that the conference itself is
  // listed.
  expect(await helpers()).toBeUndefined();
});

test('refuses registration with a revoked invite code', async () => {
  const made = await ask('POST /admin/invites:batchCreate', { count: 1 });
  const [{ code: inviteCode }] = made.body.codes as [{ code: string }];
  const register = async (email: string) => {
    await client.ask('POST /auth/email/send-code', { email, scene: 'EMAIL_CODE_SCENE_REGISTER' });
    const sent = (await client.ask('GET /__local/codes')).body as unknown as SentCode[];
    // Takes the code sent last, so calls of `register` have to run one after the other.
    const { code, verificationId } = sent.at(-1)!;
    const proof = { email, code, verificationId };
    return client.ask('POST /auth/email/register', {
      ...proof,
      password: 'long-enough-1',
      inviteCode,
    });
  };
  // This success shows that the invite code worked before it was revoked. Otherwise the refusal
  // below could have another cause.
  expect((await register('one@example.com')).body).toHaveProperty('tokens');
  await ask(`POST /admin/invites/${inviteCode}:revoke`, {});
  // Checks the error code and not just a failure, since a wrong email code would fail as well.
  expect((await register('two@example.com')).body.code).toBe('AUTH_INVITE_CODE_INVALID');
});

test('gives no administrator rights to an Apple account whose id is the address of the super administrator', async () => {
  const code = 'admin@example.com';
  const credential = { authorization_code: { code } };
  const { body } = await client.ask('POST /auth/oauth/login', { provider: 'apple', credential });
  // A first sign-in with a provider yields only a ticket. The account gets its tokens once the
  // ticket is exchanged in the next call.
  const { ticket } = body.onboarding as { ticket: string };
  const { tokens } = (await client.ask('POST /auth/oauth/complete', { ticket })).body;
  const { accessToken } = tokens as { accessToken: string };
  // Shows that the token works, so the 403 below comes from missing rights and not from a failed
  // sign-in.
  expect((await client.ask('GET /users/me', undefined, accessToken)).status).toBe(200);
  expect((await client.ask('GET /admin/users', undefined, accessToken)).status).toBe(403);
});

test('lets an impersonating administrator use an account, but not take it over or delete it', async () => {
  const [{ id }] = (await ask('GET /admin/users?query=maud@example.com')).body.users as [
    { id: string },
  ];
  const acting = await ask(`POST /admin/users/${id}:impersonate`, { reason: 'Help' });
  const statusOf = async (call: string) => {
    // All calls but GET get the same body. It is a complete request for setting a password, so
    // that call can't fail merely for lack of one.
    const body = call.startsWith('GET') ? undefined : { newPassword: 'long-enough-1' };
    return (await client.ask(call, body, acting.body.accessToken as string)).status;
  };
  expect(await statusOf('GET /users/me')).toBe(200);
  // `expect.soft` lets the loop go on after a mismatch, and the call inside the compared arrays
  // tells which one failed.
  for (const call of [
    'POST /auth/password/set',
    'POST /auth/cli/tickets',
    'POST /auth/oauth/bind',
    'GET /admin/access/me',
    'DELETE /users/me',
  ])
    expect.soft([call, await statusOf(call)]).toEqual([call, 403]);
});

test('accepts no signature as an access token that was made for another purpose', async () => {
  const [, payload] = admin.split('.');
  // The reward's name is at the end of the signed JSON and holds the payload of a token. If all signatures were made
  // alike, this signature would be valid for that token.
  const program = {
    levels: [{ level: 1, active: true }],
    rewards: [{ rewardId: 'gift', name: `.${payload}` }],
  };
  const { body } = await ask('POST /admin/growth/programs:validate', { program });
  const { validationToken } = body.validation as { validationToken: string };
  // Without this check the test would also pass if validation had failed and given no signature.
  expect(validationToken).toBeTruthy();
  const forged = `${JSON.stringify(program)}.${validationToken}`;
  expect((await client.ask('GET /users/me', undefined, forged)).status).toBe(401);
});
