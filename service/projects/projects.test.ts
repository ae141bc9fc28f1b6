/*
 * Checks over the service's own calls who may do what in a project, and how its shared files are
 * uploaded, versioned and read. The tests run in order on one service and one project. The client
 * speaks for the owner unless a call is given another token, mostly that of `other`. A test that
 * lets `other` join also ends the membership, because the next one starts without it. The last
 * test deletes the project, so new tests belong before it.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestRecorder } from '../realtime/testRecorder.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const { ask } = client;
const project = '/projects/sample-tool-library';
let other = '';

beforeAll(async () => {
  await client.start();
  other = (await client.signIn('new@example.com')).accessToken;
});
afterAll(() => client.stop());

/**
 * Without `by` the owner invites. The link contains the token with which an invitation is read and
 * accepted, while the owner revokes it by its id.
 */
async function invite(about: object, by?: string) {
  const { body } = await ask(`POST ${project}/invitations`, about, by);
  const { token, invitationId } = body.invitation as Record<string, string>;
  return { link: `/project-invitations/${token}`, invitationId };
}

/**
 * Takes the second entry of the list, after the owner. This is the right user only while `other`
 * is the sole further member.
 */
const memberId = async () => {
  const { members } = (await ask(`GET ${project}/members`)).body as {
    members: { user: { userId: string } }[];
  };
  return members[1]!.user.userId;
};

test('gives invited users the rights of their role until the owner removes them', async () => {
  const { link } = await invite({ role: 'PROJECT_ROLE_VIEWER', maxUses: 1 });
  expect((await ask(`GET ${link}`, undefined, other)).body).toMatchObject({
    projectName: 'Tool library',
    inviter: { displayName: 'Sam' },
  });
  const joined = await ask(`POST ${link}:accept`, {}, other);
  expect(joined.body).toMatchObject({ role: 'PROJECT_ROLE_VIEWER', memberCount: 2 });
  // The invitation is used up. It still works for the user who has joined with it, but for no other.
  expect((await ask(`GET ${link}`, undefined, other)).body.alreadyMember).toBe(true);
  const { accessToken: stranger } = await client.signIn('maud@example.com');
  expect((await ask(`GET ${link}`, undefined, stranger)).body.code).toBe(
    'PROJECT_INVITATION_INVALID',
  );

  const rename = () => ask(`PATCH ${project}`, { description: 'Ours' }, other);
  expect((await rename()).body.code).toBe('PROJECT_PERMISSION_DENIED');
  const user = await memberId();
  await ask(`PATCH ${project}/members/${user}`, { role: 'PROJECT_ROLE_EDITOR' });
  expect((await rename()).body.description).toBe('Ours');
  // An editor may change the description, but neither execEnabled nor the existence of the
  // project. The status is 403 and not 404, because a member may know that the project exists.
  expect((await ask(`PATCH ${project}`, { execEnabled: true }, other)).status).toBe(403);
  expect((await ask(`DELETE ${project}`, undefined, other)).status).toBe(403);

  const shared = '/projects?scope=PROJECT_LIST_SCOPE_SHARED_WITH_ME';
  expect((await ask(`GET ${shared}`, undefined, other)).body.projects).toHaveLength(1);
  // Both invitations are made before the removal, one by the owner and one by the member who is
  // about to go. The removed user can't return even with the owner's link, which nobody has used.
  const open = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  const theirs = await invite({ role: 'PROJECT_ROLE_EDITOR' }, other);
  await ask(`DELETE ${project}/members/${user}`);
  expect((await ask(`GET ${project}`, undefined, other)).body.code).toBe('PROJECT_NOT_FOUND');
  expect((await ask(`POST ${open.link}:accept`, {}, other)).status).toBe(404);
  // An invitation by the removed member must not work for other users, either.
  expect((await ask(`POST ${theirs.link}:accept`, {}, stranger)).status).toBe(404);
});

test('doesn’t restore a lowered role when the member leaves and returns', async () => {
  const { link } = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  await ask(`POST ${link}:accept`, {}, other);
  await ask(`POST ${project}:leave`, {}, other);
  expect((await ask(`POST ${link}:accept`, {}, other)).body.role).toBe('PROJECT_ROLE_EDITOR');
  await ask(`PATCH ${project}/members/${await memberId()}`, { role: 'PROJECT_ROLE_VIEWER' });
  await ask(`POST ${project}:leave`, {}, other);
  // The same link has let this user in twice and would give the editor role again. After the owner
  // has lowered the role, it is refused to them altogether.
  expect((await ask(`POST ${link}:accept`, {}, other)).status).toBe(404);
});

test('lets members read the current version of a project’s meetings', async () => {
  const moment = (await ask('POST /moments', { title: '' })).body.moment as { id: string };
  const at = `/moments/${moment.id}`;
  await ask(`POST ${project}/moments:link`, { momentIds: [moment.id] });
  // The title changes after the moment was linked, and the owner's name changes further down. The
  // list must show both new values, so it can't come from a copy made at the time of linking.
  await ask(`PATCH ${at}`, { title: 'Named later' });
  expect((await ask(`GET ${at}`, undefined, other)).status).toBe(404);

  const { link } = await invite({ role: 'PROJECT_ROLE_VIEWER' });
  await ask(`POST ${link}:accept`, {}, other);
  const listed = async () => (await ask(`GET ${project}/moments`, undefined, other)).body.moments;
  await ask('PATCH /users/me', { declaredProfile: { displayName: 'Samuel' } });
  expect(await listed()).toMatchObject([
    { title: 'Named later', linkedBy: { displayName: 'Samuel' } },
  ]);
  expect((await ask(`GET ${at}`, undefined, other)).status).toBe(200);
  expect((await ask(`PATCH ${at}`, { title: 'Theirs' }, other)).status).toBe(403);
  expect((await ask(`GET ${at}/shares`, undefined, other)).status).toBe(403);
  await ask(`DELETE ${at}`);
  // The deleted moment was the only one in the list. An empty list is left out of the JSON answer,
  // so the field is undefined and not [].
  expect(await listed()).toBeUndefined();
  await ask(`POST ${project}:leave`, {}, other);
});

test('lets members see that a recording is paused, but not on which device', async () => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { recording, captureToken, generation } = recorder;
  const presence = { recording, captureToken, generation, sequence: 1, deviceLabel: 'Laptop' };
  await ask('POST /realtime/recordings:heartbeat', presence);
  await recorder.control('PAUSE');
  await recorder.seal('PAUSE');
  const { momentId, runId } = await recorder.read();
  await ask(`POST ${project}/moments:link`, { momentIds: [momentId] });
  const { link } = await invite({ role: 'PROJECT_ROLE_VIEWER' });
  await ask(`POST ${link}:accept`, {}, other);
  const { recordingState } = (await ask(`GET /summary/runs/${runId}`, undefined, other)).body;
  expect(recordingState).toMatchObject({ state: 'RECORDING_STATE_PAUSED' });
  // The heartbeat has given the service a device label. Members get the state of the recording,
  // but the whole presence is left out, not just the label.
  expect(recordingState).not.toHaveProperty('capturePresence');
  await ask(`POST ${project}:leave`, {}, other);
});

test('hides a thread of a project from its own author after they have left the project', async () => {
  const { link } = await invite({ role: 'PROJECT_ROLE_VIEWER' });
  await ask(`POST ${link}:accept`, {}, other);
  const { accessToken } = client;
  // `follow` is given no token, so the client itself speaks for `other` from here on. The calls of
  // `ask` without a token are theirs as well, until the owner's token is put back at the end.
  client.accessToken = other;
  const projectId = project.split('/').at(-1);
  const content = [{ inputText: 'Who lends tools?' }];
  const response = await client.follow('/profile/chat:stream', { content, projectId });
  // The id of the new thread is in the streamed answer, and the expression takes the first one
  // from the raw text.
  const thread = `GET /profile/chat/sessions/${/"sessionId":"(.+?)"/.exec(response)![1]}/messages`;
  expect((await ask(thread)).status).toBe(200);
  await ask(`POST ${project}:leave`, {});
  expect((await ask(thread)).status).toBe(404);
  await ask(`POST ${link}:accept`, {});
  // The thread was hidden and not deleted: when its author joins again, it can be read as before.
  expect((await ask(thread)).status).toBe(200);
  await ask(`POST ${project}:leave`, {});
  client.accessToken = accessToken;
});

/** Starts a recording, and returns the id of its moment. */
async function recordAs(token: string) {
  const { accessToken } = client;
  // The recorder works with the token of the client, so the client is switched for the whole
  // recording and switched back once the moment is known.
  client.accessToken = token;
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { momentId } = await recorder.read();
  client.accessToken = accessToken;
  return momentId;
}

test('lets a removed member take out only their own meetings, and no longer shares their running recording', async () => {
  const make = async (token?: string) =>
    ((await ask('POST /moments', { title: 'Keys' }, token)).body.moment as { id: string }).id;
  const [mine, theirs, running] = [await make(other), await make(), await recordAs(other)];
  const { link } = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  await ask(`POST ${link}:accept`, {}, other);
  await ask(`POST ${project}/moments:link`, { momentIds: [mine, running] }, other);
  await ask(`POST ${project}/moments:link`, { momentIds: [theirs] });
  expect((await ask(`GET /moments/${running}`)).status).toBe(200);
  await ask(`DELETE ${project}/members/${await memberId()}`);
  // Both moments belong to the removed member and were linked in one call. The finished one stays
  // with the project, but the one that is still being recorded is closed to the owner at once.
  expect((await ask(`GET /moments/${running}`)).status).toBe(404);
  expect((await ask(`GET /moments/${mine}`)).status).toBe(200);

  const takeOut = (id: string) => ask(`POST ${project}/moments:unlink`, { momentIds: [id] }, other);
  // A former member who names no moment of their own gets the same 404 as for an unknown project.
  // Their own moment can still be taken out, although they can't open the project any more.
  expect((await takeOut(theirs)).status).toBe(404);
  expect((await takeOut(mine)).status).toBe(200);
  const { moments } = (await ask(`GET ${project}/moments`)).body as { moments: object[] };
  expect(moments).toContainEqual(expect.objectContaining({ momentId: theirs }));
  expect(moments).not.toContainEqual(expect.objectContaining({ momentId: mine }));
});

test('lets members read other members’ meetings, and editors change only their texts', async () => {
  const { moments } = (await ask('GET /moments')).body as { moments: { id: string }[] };
  const details = await Promise.all(moments.map(({ id }) => ask(`GET /moments/${id}`)));
  // The test needs a moment with an audio or other asset, so it searches the details for one. The
  // sources of this moment then give the path of the download.
  const { detail } = details.find(({ body }) => JSON.stringify(body).includes('"assetId"'))!
    .body as {
    detail: { moment: Record<string, string>; sources: { assetId?: string }[] };
  };
  const { summaryRunId: runId, transcriptRevision } = detail.moment;
  const about = { transcript: { runId, expectedTranscriptRevision: transcriptRevision } };
  const rewrite = () => ask('POST /summary/inline-edit-jobs', about, other);
  const at = `/moments/${detail.moment.id}`;
  const file = `/moment-assets/${detail.sources.find(({ assetId }) => assetId)!.assetId}/download-url`;
  await ask(`POST ${project}/moments:link`, { momentIds: [detail.moment.id] });
  // The tag is the owner's private note. It must appear neither when `other` reads the moment nor
  // in the answer to their own change, while the owner still finds it beside the new title.
  await ask(`PATCH ${at}`, { knowledge: { tags: ['Divorce'] } });
  expect((await ask(`GET ${file}`, undefined, other)).status).toBe(404);

  const { link } = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  await ask(`POST ${link}:accept`, {}, other);
  const { body } = await ask(`GET ${file}`, undefined, other);
  // The address is fetched anew at each call, but it stays the one that was issued during the
  // membership. After `other` has left, the same address must answer 403, so the service checks
  // the access at the download, too.
  const listen = async () => (await fetch(String(body.downloadUrl))).status;
  expect(await listen()).toBe(200);
  const renamed = await ask(`PATCH ${at}`, { title: 'Theirs' }, other);
  expect(renamed.body.moment).toMatchObject({ title: 'Theirs' });
  const read = await ask(`GET ${at}`, undefined, other);
  expect(JSON.stringify([renamed.body, read.body])).not.toContain('Divorce');
  expect((await ask(`GET ${at}`)).body.detail).toMatchObject({
    moment: { title: 'Theirs', knowledge: { tags: ['Divorce'] } },
  });
  expect((await rewrite()).status).toBe(200);
  const run = await ask(`GET /summary/runs/${runId}`);
  const summary = `/summary/documents/${String(run.body.documentId)}`;
  const readSummary = () =>
    Promise.all(
      [summary, `/summary/runs/${runId}/bundle`].map(
        async (path) => (await ask(`GET ${path}`, undefined, other)).status,
      ),
    );
  const section = `${summary}/templates/none`;
  // 'none' is no real template or task, and the bodies are empty, so these changes may fail for
  // other reasons. Only the kind of refusal counts: no 403 for an editor, 403 for a viewer, and
  // 404 for someone who has left.
  const changes = [
    `PATCH ${at}/transcript`,
    `PUT ${section}`,
    `DELETE ${section}`,
    `PATCH ${section}/tasks/none`,
  ];
  const statuses = () =>
    Promise.all(changes.map(async (change) => (await ask(change, {}, other)).status));
  expect(await statuses()).not.toContain(403);
  // Filing a moment in a folder is up to its owner, although the same call lets an editor change
  // the title. Deleting it and naming its speakers are refused in the same way.
  const filed = { knowledge: { folderId: '1' } };
  expect((await ask(`PATCH ${at}`, filed, other)).status).toBe(403);
  expect((await ask(`DELETE ${at}`, undefined, other)).status).toBe(403);
  expect((await ask(`PATCH /summary/runs/${runId}/speaker-map`, {}, other)).status).toBe(403);
  await ask(`PATCH ${project}/members/${await memberId()}`, { role: 'PROJECT_ROLE_VIEWER' });
  expect((await rewrite()).status).toBe(403);
  expect(await statuses()).toEqual([403, 403, 403, 403]);
  expect(await readSummary()).toEqual([200, 200]);
  await ask(`POST ${project}:leave`, {}, other);
  expect(await listen()).toBe(403);
  expect((await rewrite()).status).toBe(404);
  expect(await statuses()).toEqual([404, 404, 404, 404]);
  expect(await readSummary()).toEqual([404, 404]);
});

test('doesn’t let a member register another member’s computer', async () => {
  const { link } = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  await ask(`POST ${link}:accept`, {}, other);
  const computer = { deviceId: 'sams', deviceName: 'Workshop' };
  // The second call sends the same device id with the token of `other`. An editor may not take
  // over the computer that the owner has registered, nor report an index in its name.
  const register = (token?: string) => ask(`POST ${project}/devices`, computer, token);
  expect((await register()).status).toBe(200);
  expect((await register(other)).status).toBe(403);
  expect((await ask(`POST ${project}/devices/sams:reportIndex`, {}, other)).status).toBe(403);
  await ask(`POST ${project}:leave`, {}, other);
});

test('shows an invitation link only once, and refuses a revoked link', async () => {
  const { link, invitationId } = await invite({ role: 'PROJECT_ROLE_EDITOR' });
  const listed = JSON.stringify((await ask(`GET ${project}/invitations`)).body);
  // The list may show that the invitation exists, but not its token, which is the last part of the
  // link. Whoever has lost the link can therefore only revoke it by its id.
  expect(listed).not.toContain(link.split('/').at(-1));
  await ask(`POST ${project}/invitations/${invitationId}:revoke`, {});
  expect((await ask(`POST ${link}:accept`, {}, other)).status).toBe(404);
});

const digest = (text: string) => createHash('sha256').update(text).digest('hex');

interface Ticket {
  uploadUrl: string;
  formFields: Record<string, string>;
}

/**
 * Uploads a text as contents of a project file. If `sent` is another text, it is sent with the wrong hash. `before` runs
 * when the service has allowed the upload.
 */
async function upload(text: string, sent = text, before = async () => {}) {
  const items = [{ sha256: digest(text), sizeBytes: Buffer.byteLength(text) }];
  const { tickets } = (await ask(`POST ${project}/snapshot:prepareUpload`, { items })).body as {
    tickets?: Ticket[];
  };
  const [ticket] = tickets ?? [];
  // The service gives no ticket for contents that it already has. The result is then undefined,
  // which a test can tell from the status of an upload.
  if (!ticket) return undefined;
  await before();
  const form = new FormData();
  for (const [name, value] of Object.entries(ticket.formFields)) form.append(name, value);
  form.append('file', new Blob([sent]));
  return fetch(ticket.uploadUrl, { method: 'POST', body: form }).then(({ status }) => status);
}

/**
 * Describes a new or changed file by hash and size only. The contents must have been uploaded
 * before, and baseVersionId names the version that the client has seen.
 */
const put = (path: string, text: string, baseVersionId = '') => ({
  path,
  baseVersionId,
  put: { sha256: digest(text), sizeBytes: Buffer.byteLength(text) },
});

/**
 * The body is returned whatever the status is, so a refused commit shows up as missing fields and
 * not as an exception.
 */
const commit = async (changes: object[], key: string) =>
  (await ask(`POST ${project}/snapshot:commit`, { changes, idempotency: { key } })).body as {
    written?: { path: string; versionId: string }[];
    conflicts?: { path: string }[];
    deletedPaths?: string[];
    state: { revision: string };
  };

const readFile = (path: string, rest = {}) =>
  ask(`POST ${project}/snapshot:read`, { path, ...rest });

test('changes a file only if the client knows its newest version, and keeps all versions readable', async () => {
  // Both texts have six bytes, so the size is right and only the hash can give the wrong contents
  // away.
  expect(await upload('forged', 'FORGED')).toBe(400);
  expect(await upload('one')).toBe(204);
  expect(await upload('one')).toBeUndefined();
  const first = await commit([put('a/b.txt', 'one')], 'first');
  const { versionId } = first.written![0]!;
  // The key is new, so the service can't just repeat its earlier answer. It must notice that the
  // file already has these contents, and keep both the version and the revision.
  expect(await commit([put('a/b.txt', 'one')], 'repeated')).toMatchObject({
    written: [{ versionId }],
    state: { revision: first.state.revision },
  });
  await upload('two');
  // The first change names no version although the file exists, and the second path leads out of
  // the project. Both come back as conflicts, and the next commit shows that a/b.txt still had its
  // first version.
  const stale = await commit([put('a/b.txt', 'two'), put('../b.txt', 'two')], 'stale');
  expect(stale.conflicts?.map(({ path }) => path)).toEqual(['a/b.txt', '../b.txt']);
  await commit([put('a/b.txt', 'two', versionId)], 'fresh');
  expect((await readFile('a/b.txt')).body).toMatchObject({ content: 'two', nextOffset: '-1' });

  const old = await ask(`GET ${project}/snapshot/versions/${versionId}:download`);
  expect(await (await fetch(old.body.downloadUrl as string)).text()).toBe('one');
  // From 'two', one character at offset 1 is 'w', and reading goes on at 2. A nextOffset of -1, as
  // above, means that the end is reached.
  expect((await readFile('a/b.txt', { offset: 1, maxChars: 1 })).body).toMatchObject({
    content: 'w',
    nextOffset: '2',
  });
});

test('counts the characters of a long text correctly, although it is read in pieces', async () => {
  // The text has 1 + 50,000 + 1 = 50,002 characters, but 100,002 bytes, because é takes two. Each
  // é begins at an odd byte, so a piece with an even number of bytes ends in the middle of one.
  // Counting bytes, or decoding each piece by itself, would give wrong numbers here.
  const text = `a${'é'.repeat(50_000)}z`;
  await upload(text);
  await commit([put('long.txt', text)], 'long');
  expect((await readFile('long.txt', { offset: 1, maxChars: 50_000 })).body).toMatchObject({
    content: text.slice(1, -1),
    totalChars: '50002',
    nextOffset: '50001',
  });
});

test('refuses a file whose contents were never uploaded', async () => {
  const { status } = await ask(`POST ${project}/snapshot:commit`, {
    changes: [put('missing.txt', 'nowhere')],
  });
  // The commit names a hash that the service has no contents for. It must be refused as a whole,
  // or members would see a file that nobody can read.
  expect(status).toBe(409);
  expect((await readFile('missing.txt')).status).toBe(404);
});

test('stores no contents that arrive after their project was deleted', async () => {
  const deleteProject = async () => void (await ask(`DELETE ${project}`));
  // The deletion falls between the ticket and the upload, so a ticket that was valid when issued
  // must be checked again when the contents arrive.
  expect(await upload('late', 'late', deleteProject)).toBe(403);
});
