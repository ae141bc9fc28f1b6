/*
 * Checks what the service leaves on its disk when it is killed or when the disk is full. Both
 * cases hang on `watchDisk`, which runs a callback for the writes during some work. For a kill,
 * `afterEachKill` copies the folder from that callback, and later starts a new service on each
 * copy. For a full disk, the callback throws, so the write fails. The tests use separate clients;
 * those that call `afterEachKill` leave it to stop theirs, the others stop it themselves.
 */
import { createHash } from 'node:crypto';
import { cpSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { TestRecorder } from './realtime/testRecorder.ts';
import { TestClient } from './testClient.ts';
import type { Tokens } from './testControls.ts';
import { watchDisk } from './testDisk.ts';
import { wavHeaderBytes } from '#base/wavHeader.ts';

/** Copies a folder. Starts again if the service, which deletes files in the background, has just deleted one of them. */
function copyFolder(from: string, to: string) {
  try {
    cpSync(from, to, { recursive: true });
  } catch (failure) {
    if ((failure as NodeJS.ErrnoException).code !== 'ENOENT') throw failure;
    copyFolder(from, to);
  }
}

/**
 * Runs the work, and checks what would be left if the process were killed in between. There are too many writes to
 * check after each one, so checks only after every `every` writes.
 */
async function afterEachKill(
  client: TestClient,
  work: () => Promise<unknown>,
  look: (left: TestClient) => Promise<void>,
  every: number,
) {
  let changes = 0;
  const left: string[] = [];
  await watchDisk(() => {
    changes += 1;
    // With `every` at 7, the folder is copied after writes 7, 14, 21 and so on, and the number
    // becomes part of the copy's name.
    if (changes % every) return;
    left.push(`${client.folder}-${changes}`);
    copyFolder(client.folder, left.at(-1)!);
  }, work);
  await client.stop();
  // Guards against a value of `every` that is too large for the work: with 7, the work has to make
  // at least 28 writes.
  expect(left.length).toBeGreaterThan(3);
  for (const folder of left) {
    const next = new TestClient(folder);
    await next.start();
    await look(next);
    await next.stop();
  }
}

/** Repeats a request on a full disk. Each time, the disk has space for some more writes, until the request succeeds. */
async function untilThereIsRoom(ask: () => Promise<{ status: number }>) {
  // A request that makes 10 writes fails with room for 0 and for 7, and succeeds with room for 14.
  // The count starts anew with each attempt. There is no upper limit, so a request that never
  // succeeds runs into the test's timeout.
  for (let room = 0; ; room += 7) {
    let changes = 0;
    let status = 0;
    const write = () => {
      changes += 1;
      if (changes > room) throw new Error('No space left');
    };
    await watchDisk(write, async () => {
      ({ status } = await ask());
    });
    if (status === 200) return;
    expect(status).toBe(500);
  }
}

test('creates all sample conversations at the next start if the first start was interrupted', async () => {
  const client = new TestClient();
  const look = async ({ ask }: TestClient) => {
    const { moments } = (await ask('GET /moments')).body;
    expect(moments).toHaveLength(7);
    expect((await ask('GET /projects')).body.projects).toHaveLength(2);
  };
  await afterEachKill(client, () => client.start(), look, 499);
  // Each of the next starts creates all samples again, which takes a while.
}, 300_000);

test('completes an upload with the whole recording if the service was killed during its completion', async () => {
  const client = new TestClient();
  await client.start();
  const about = { filename: 'talk.mp3', segment_mime_type: 'audio/mpeg' };
  const { recordingUpload } = (await client.ask('POST /recording-uploads', about)).body;
  const { recordingUploadId } = recordingUpload as { recordingUploadId: string };
  const upload = `/recording-uploads/${recordingUploadId}/multipart`;
  const words = ['All ', 'is ', 'here'];
  for (const [index, word] of words.entries()) {
    const content_md5 = createHash('md5').update(word).digest('base64');
    const wanted = { part_number: index + 1, size_bytes: word.length, content_md5 };
    const { ticket } = (await client.ask(`POST ${upload}/parts:ticket`, wanted)).body;
    const { uploadUrl, method, headers } = ticket as Record<string, string> & { headers: object };
    await fetch(uploadUrl!, { method, headers: { ...headers }, body: word });
  }
  const parts = words.map((_, index) => ({ part_number: index + 1 }));
  const complete = ({ ask }: TestClient) => ask(`POST ${upload}:complete`, { parts });

  // Sends the same completion to the copy. It has to give the asset whether the killed one had
  // barely begun or was nearly finished, and the parts have to be joined in order.
  const look = async (left: TestClient) => {
    const { asset } = (await complete(left)).body.recordingUpload as { asset: { id: string } };
    const { downloadUrl } = (await left.ask(`GET /moment-assets/${asset.id}/download-url`)).body;
    expect(await (await fetch(String(downloadUrl))).text()).toBe('All is here');
  };
  await afterEachKill(client, () => complete(client), look, 7);
});

test('stores all sound exactly once if the service was killed during a recording', async () => {
  const client = new TestClient();
  await client.start();
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const listen = async () => {
    // Six characters give six pieces of sound, so the work is over when the service reports piece
    // 6 as durable.
    recorder.record('xxxxxx');
    await expect
      .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
      .toBe('6');
  };
  // The recorder outlives the killed service and still has all the sound. Pointed at a copy, it
  // has to connect again before it can send what that copy lacks. Because the copies share this
  // one recorder, they have to be checked one after another.
  const look = async (left: TestClient) => {
    recorder.client = left;
    await recorder.attach();
    await recorder.connect();
    await recorder.sendMissing();
    await recorder.control('STOP');
    await recorder.seal('STOP');
    const { momentId } = await recorder.read();
    const path = `/moments/${momentId}?includes=MOMENT_INCLUDE_RECORDING_URL`;
    const { recording } = (await left.ask(`GET ${path}`)).body;
    const { downloadUrl } = recording as { downloadUrl: string };
    const file = Buffer.from(await (await fetch(downloadUrl)).arrayBuffer());
    // Leaves out the WAV header and compares the rest byte for byte, so a lost piece fails as well
    // as a doubled one.
    expect(file.subarray(wavHeaderBytes)).toEqual(Buffer.concat(recorder.sound));
  };
  await afterEachKill(client, listen, look, 7);
});

test('creates the moment of a recording if the service was killed at the end of the recording', async () => {
  const client = new TestClient();
  await client.start();
  const recorder = new TestRecorder(client);
  await recorder.connect();
  recorder.record('xxxx....');
  // Happens before the disk is watched, so the copies differ only in what was written from the
  // sealing onwards.
  await recorder.control('STOP');
  const look = async (left: TestClient) => {
    recorder.client = left;
    await recorder.seal('STOP');
    const { momentId } = await recorder.read();
    const { detail } = (await left.ask(`GET /moments/${momentId}`)).body;
    const status = expect.stringMatching(/_(PROCESSING|DONE)$/) as string;
    expect(detail).toMatchObject({ moment: { status } });
  };
  await afterEachKill(client, () => recorder.seal('STOP'), look, 3);
});

test('deletes all of an account or nothing if the service is killed during the deletion', async () => {
  const client = new TestClient();
  await client.start();
  const { accessToken } = await client.signIn('new@example.com');
  const title = 'Elderberries';
  for (let count = 0; count < 3; count += 1)
    await client.ask('POST /moments', { title }, accessToken);
  // A copy may still know the account or not. If sign-in gives tokens, the three notes have to be
  // there; if it gives none, no trace of their title may be left.
  const look = async (left: TestClient) => {
    const tokens = await left.signIn('new@example.com');
    if (tokens) {
      const { moments } = (await left.ask('GET /moments', undefined, tokens.accessToken)).body;
      return expect(moments).toHaveLength(3);
    }
    // `latin1` turns each byte into one character, so binary files can be searched too. The
    // pattern ignores case and stops before the ending, so it also finds `elderberry`.
    const files = readdirSync(left.folder, { withFileTypes: true }).filter((file) => file.isFile());
    for (const { name } of files)
      expect(readFileSync(join(left.folder, name), 'latin1').search(/elderberr/i)).toBe(-1);
  };
  const remove = () => client.ask('DELETE /users/me', undefined, accessToken);
  await afterEachKill(client, remove, look, 17);
});

test('deletes all of a project or nothing if the service is killed during the deletion', async () => {
  const client = new TestClient();
  await client.start();
  const project = '/projects/sample-tool-library';
  const { files } = (await client.ask(`GET ${project}/snapshot/files`)).body;
  const [{ path }] = files as [{ path: string }];
  const read = async ({ ask }: TestClient) =>
    (await ask(`POST ${project}/snapshot:read`, { path })).body.content as string;
  const text = await read(client);
  const look = async (left: TestClient) => {
    if ((await left.ask(`GET ${project}`)).status === 200) {
      expect(await read(left)).toBe(text);
      return;
    }
    const folder = join(left.folder, 'objects');
    const texts = () => readdirSync(folder).map((name) => readFileSync(join(folder, name), 'utf8'));
    // Polls, because files are deleted in the background. On a list, `toContain` compares whole
    // entries, so this looks for a file with exactly this text.
    await expect.poll(texts).not.toContain(text);
  };
  await afterEachKill(client, () => client.ask(`DELETE ${project}`), look, 17);
});

test("doesn't list a note that could not be stored on a full disk", async () => {
  const client = new TestClient();
  await client.start();
  const titles = async () => {
    const { moments } = (await client.ask('GET /moments?query=full%20disk')).body;
    return ((moments ?? []) as { title: string }[]).map(({ title }) => title);
  };
  const seen: string[][] = [];
  await untilThereIsRoom(async () => {
    // Runs before each attempt, and thus after each failed one, so a note that was only half
    // stored would show up here.
    seen.push(await titles());
    // The key stays the same, so the attempts count as one request, and a single note is there at
    // the end.
    return client.ask('POST /moments', { title: 'Full disk', idempotency: { key: 'note' } });
  });
  expect(seen.flat()).toEqual([]);
  expect(await titles()).toEqual(['Full disk']);
  await client.stop();
});

test('lets users search on a full disk, even after they have reloaded the page', async () => {
  const client = new TestClient();
  await client.start();
  const search = async () => (await client.ask('GET /moments?query=tide')).body.moments;
  // This search waits until all conversations are indexed. The new note can't be indexed on the full disk.
  const found = await search();
  await client.ask('POST /moments', { title: 'Tide' });
  const { refreshToken: refresh_token } = await client.signIn('sam@example.com');
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  const write = () => {
    throw new Error('No space left');
  };
  await watchDisk(write, async () => {
    // Proves that writes do fail here; otherwise the successes below would say nothing.
    expect((await client.ask('POST /moments', { title: 'One more' })).status).toBe(500);
    // Stands for two reloads of the page. No new refresh token can be stored, so the service has
    // to give the old one back, and to accept it a second time.
    for (let count = 0; count < 2; count += 1) {
      const { tokens } = (await client.ask('POST /auth/refresh', { refresh_token })).body;
      expect(tokens).toMatchObject({ refreshToken: refresh_token });
      client.accessToken = (tokens as Tokens).accessToken;
    }
    expect(found).toMatchObject([{}]);
    expect(await search()).toEqual(found);
    expect((await client.ask('GET /suggestions')).status).toBe(200);
  });
  complain.mockRestore();
  await client.stop();
});

test('continues to create a sample year after the disk was full, without duplicates', async () => {
  const client = new TestClient();
  await client.start();
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  let changes = 0;
  const write = () => {
    changes += 1;
    // The first 5000 writes succeed, so the sign-in fails when part of the year is already stored.
    if (changes > 5000) throw new Error('No space left');
  };
  await watchDisk(write, async () => {
    expect(await client.signIn('maud@example.com')).toBeUndefined();
  });
  complain.mockRestore();
  const { accessToken } = await client.signIn('maud@example.com');
  const { moments } = (await client.ask('GET /moments?page.limit=1000', undefined, accessToken))
    .body as { moments: { occurredAt: string }[] };
  expect(moments.length).toBeGreaterThan(200);
  // A sample that was created twice would repeat its time, so as many different times as notes
  // means no duplicates.
  expect(new Set(moments.map(({ occurredAt }) => occurredAt)).size).toBe(moments.length);
  await client.stop();
}, 120_000);

test('refuses a question on a full disk, or lets its answer fail', async () => {
  const client = new TestClient();
  await client.start();
  const conference = '/conferences/sharing-streets';
  const { sessions } = (await client.ask(`GET ${conference}`)).body as {
    sessions: { sessions: { sessionId: string }[] };
  };
  const { sessionId } = sessions.sessions[0]!;
  const content = [{ input_text: 'Who carries the lathe?' }];
  const sentAgain = { message: 'What about drill bits?', idempotency: { key: 'one' } };
  for (const [path, question] of [
    ['/profile/chat:stream', { content }],
    [`${conference}/sessions/${sessionId}/chat:stream`, sentAgain],
  ] as const)
    await untilThereIsRoom(async () => {
      // `follow` gives the events as text without a status, so a `completed` event counts as 200
      // and anything else as 500.
      const events = await client.follow(path, question);
      return { status: /"completed"/.test(events) ? 200 : 500 };
    });
  await client.stop();
});

test('transcribes and summarizes what was recorded on a full disk once there is space', async () => {
  const client = new TestClient();
  await client.start();
  const recorder = new TestRecorder(client);
  let socket = await recorder.connect();
  const isHeard = async () => {
    const { durableAudio } = (await recorder.read()).snapshot.watermarks;
    return Number(durableAudio.sequence) === recorder.sound.length;
  };
  let lines = 0;
  for (let room = 0, isFull = true; isFull; room += 4) {
    lines += 1;
    // Belongs to this round alone, so a socket of an earlier round that closes late can't end a
    // later one.
    let isClosed = false;
    void socket.closed.then(() => (isClosed = true));
    let changes = 0;
    const write = () => {
      changes += 1;
      if (changes > room) throw new Error('No space left');
    };
    await watchDisk(write, async () => {
      recorder.record('xxx....');
      // Waits for either outcome: the socket is closed because a write failed, or the whole line
      // is stored.
      await expect.poll(async () => isClosed || (await isHeard())).toBe(true);
    });
    isFull = isClosed;
    if (!isFull) break;
    // The disk has space again here. The recorder connects anew and sends what is missing, so the
    // next line starts with nothing outstanding.
    socket = await recorder.connect();
    await recorder.sendMissing();
    await expect.poll(isHeard).toBe(true);
  }
  // Round 6 has room for 20 writes, so at least the rounds with room for 0, 4, 8, 12 and 16 have
  // failed.
  expect(lines).toBeGreaterThan(5);
  // After the restart, only what is on the disk counts.
  await client.restart();
  await recorder.control('STOP');
  await recorder.seal('STOP');
  const { momentId } = await recorder.read();
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  const write = () => {
    throw new Error('No space left');
  };
  // Keeps the disk full until an error is reported on the console, so the service has run into the
  // full disk before there is space again.
  await watchDisk(write, () => expect.poll(() => complain.mock.calls).not.toEqual([]));
  await expect
    .poll(async () => (await client.ask(`GET /moments/${momentId}`)).body)
    .toMatchObject({ detail: { moment: { status: 'MOMENT_STATUS_DONE' } } });
  const { transcript } = (await client.ask(`GET /moments/${momentId}/transcript`)).body;
  const { segments } = transcript as { segments: { startMs?: string }[] };
  // Each line has 7 pieces of 200 ms, so the lines begin at 0, 1400, 2800 ms and so on. A start of
  // zero may be absent from the JSON, hence the default below.
  const starts = Array.from({ length: lines }, (_, line) => line * 7 * 200);
  expect(segments.map(({ startMs = 0 }) => Number(startMs))).toEqual(starts);
  await client.stop();
});
