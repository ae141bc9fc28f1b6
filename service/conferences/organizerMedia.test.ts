/*
 * Drives a running service over HTTP and checks what happens to an organizer's video, from live
 * pushing to uploaded replays and their deletion. The tests share one client and therefore its
 * stored data, but each opens a broadcast of its own under the same conference. Uploads go through
 * the same steps: a video is cut into parts, sent part by part and then completed, after which the
 * tests poll because processing continues in the background. Several tests also look into the
 * client's storage folder, to see which files the service has kept. The last test deletes the
 * account, so tests that need its data must stay above it.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { WebMOutputFormat } from 'mediabunny';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { TestRecorder } from '../realtime/testRecorder.ts';
import { TestClient } from '../testClient.ts';
import { isSeekable } from '../upload/isSeekable.ts';
import { recordingWith } from '../upload/testAudio.ts';

const client = new TestClient();

beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * Sends a request and fails the test on an unexpected status, with the call as the message so that
 * the failing request can be recognized. The body is only cast to the wanted type, not checked.
 */
async function ask<Body>(call: string, body?: object, status = 200) {
  const answer = await client.ask(call, body);
  expect(answer, call).toMatchObject({ status });
  return answer.body as Body;
}

/** Starts a broadcast. Returns its paths for the organizer (`own`) and for the audience (`shown`). */
async function openBroadcast(title: string) {
  type Conference = { conferenceId: string; slug: string };
  const { conferences } = await ask<{ conferences: Conference[] }>('GET /organizer/conferences');
  // IDs are strings here because the JSON form of protobuf messages writes 64-bit integers as
  // strings.
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const sessions = `/organizer/conferences/${conferenceId}/sessions`;
  const session = { title, startsAt: '2026-01-01T09:00:00Z' };
  const made = await ask<{ sessionId: string; etag: string }>(`POST ${sessions}`, { session });
  const own = `${sessions}/${made.sessionId}`;
  // The etag from the creation is still current, as nothing has changed the session in between.
  // Publishing makes a new one, so this etag cannot be used a second time.
  await ask(`POST ${own}:publish`, { expectedEtag: made.etag, published: true });
  const { broadcastId } = await ask<{ broadcastId: string }>(`POST ${own}/broadcasts:prepare`, {});
  const shown = `/conferences/harbour-day/sessions/${made.sessionId}`;
  return { own, shown, broadcastId };
}

/**
 * The template type yields the keys `pushEndpoints` and `playEndpoints`. Both are declared as
 * present, although an answer for the audience has no `pushEndpoints`.
 */
interface Access {
  access: Record<'cdnLive', Record<`${'push' | 'play'}Endpoints`, { url: string }[]>>;
}

test("plays the organizer's live video to everybody, and lets nobody else send any", async () => {
  const { own, shown, broadcastId } = await openBroadcast('Lighthouses');
  const pushed = await ask<Access>(`POST ${own}:join-media`, { broadcastId });
  const { access } = await ask<Access>(`POST ${shown}:join-media`, {});
  expect(access.cdnLive).not.toHaveProperty('pushEndpoints');
  const push = new URL(pushed.access.cdnLive.pushEndpoints[0]!.url);
  const play = new URL(access.cdnLive.playEndpoints[0]!.url);
  const put = (url: URL, body: string) => fetch(url, { method: 'PUT', body });

  // Copies the address before changing its path, because `push` is used again below. The
  // organizer's address must also work for the pieces that lie beside the list.
  const piece = new URL(push);
  piece.pathname = piece.pathname.replace('index.m3u8', 'first.m4s');
  expect((await put(piece, 'picture')).status).toBe(200);
  expect((await put(push, 'first.m4s')).status).toBe(200);
  // The list consists of just the name of the piece. Resolving its text against the play address
  // leads to the piece, as a player does with a relative entry.
  const list = await (await fetch(play)).text();
  expect(await (await fetch(new URL(list, play))).text()).toBe('picture');

  // Changes the folder and keeps the file name, so that `/a/index.m3u8` becomes `/a1/index.m3u8`.
  // Permission to send must not extend to a neighbouring folder.
  const elsewhere = new URL(push);
  elsewhere.pathname = elsewhere.pathname.replace('/index', '1/index');
  expect((await put(elsewhere, 'mine')).status).toBe(403);
  const madeUp = new URL('/objects/granted/audience x/index.m3u8', play);
  expect((await fetch(madeUp)).status).toBe(404);
  // An address for playing can be read but not written.
  expect((await put(play, 'mine')).status).toBe(403);

  // The broadcast ends while the last request of its sender is still running.
  const files = filesFromNowOn();
  // Uses `request` because the body must stay open between `write` and `end`. The new file shows
  // that the service is already storing the body when the broadcast ends, so the 403 proves that
  // permission is checked again after the body has arrived.
  const last = request(push, { method: 'PUT' });
  last.write('last.m4s');
  await expect.poll(files).toHaveLength(1);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  last.end();
  // `once` resolves to the array of the event's arguments, hence the array around the expected
  // response.
  expect(await once(last, 'response')).toMatchObject([{ statusCode: 403 }]);
  expect((await fetch(play)).status).toBe(404);
  await ask(`POST ${own}:join-media`, { broadcastId }, 409);

  // The sender's device needs this status to find out that the broadcast has ended.
  expect((await put(push, 'late')).status).toBe(403);
});

test('serves live video and replays only while the session is published and the broadcast exists', async () => {
  const { own, shown, broadcastId } = await openBroadcast('Foghorns');
  // Removes the session's ID, so that a path ending in `/sessions/12` ends in `/sessions`, which
  // lists the sessions.
  const sessions = own.replace(/\/\d+$/, '');
  // Reads the etag anew for each call, because every change of a session replaces it and an old
  // one would be refused.
  const show = async (published: boolean) => {
    const { sessions: all } = await ask<{
      sessions: { sessions: { sessionId: string; etag: string }[] };
    }>(`GET ${sessions}`);
    const { etag } = all.sessions.find(({ sessionId }) => own.endsWith(`/${sessionId}`))!;
    await ask(`POST ${own}:publish`, { expectedEtag: etag, published });
  };
  const pushed = await ask<Access>(`POST ${own}:join-media`, { broadcastId });
  // The organizer's answer holds addresses for playing as well as for sending. The order of the
  // two keys decides which address becomes `push` and which `picture`.
  const [push, picture] = (['pushEndpoints', 'playEndpoints'] as const).map(
    (endpoints) => pushed.access.cdnLive[endpoints][0]!.url,
  );
  await fetch(push!, { method: 'PUT', body: 'picture' });

  const { moments } = await ask<{
    moments: { id: string; status: string; durationSec?: number }[];
  }>('GET /moments?limit=50');
  // Takes a moment that already exists, is finished and has a duration other than zero, so that
  // there is something to replay.
  const heard = moments.find((each) => each.durationSec && each.status.endsWith('DONE'))!;
  // Without a `broadcastId` the moment becomes a broadcast of its own, which is found below as the
  // one that was not prepared here.
  await ask(`POST ${own}:attach-moment`, { momentId: heard.id });
  const { broadcasts } = await ask<{ broadcasts: { broadcasts: { broadcastId: string }[] } }>(
    `GET ${shown}/broadcasts`,
  );
  const added = broadcasts.broadcasts.find((each) => each.broadcastId !== broadcastId)!;
  const { access } = await ask<{ access: { parts: { playbackUrl: string }[] } }>(
    `GET ${shown}/broadcasts/${added.broadcastId}/replay-access`,
  );
  // Fetches the same two addresses again and again, the live one first. They were given out before
  // the session was hidden, so the changing statuses show that access is decided at each request
  // and not when an address is issued.
  const read = () =>
    Promise.all(
      [picture!, access.parts[0]!.playbackUrl].map(async (url) => (await fetch(url)).status),
    );
  expect(await read()).toEqual([200, 200]);
  await show(false);
  expect(await read()).toEqual([403, 403]);
  await show(true);
  expect(await read()).toEqual([200, 200]);
  // Removes only the added broadcast. The live video belongs to the other one and stays available.
  await ask(`POST ${own}:detach-moment`, added);
  expect(await read()).toEqual([200, 403]);
});

/**
 * Uploads a video of the broadcast in two parts. Returns the path of the upload, the address of its last part, and the
 * body for the request that completes it.
 */
async function sendVideo(
  { own, broadcastId }: { own: string; broadcastId: string },
  started_at = new Date().toISOString(),
) {
  const kind = 'CONFERENCE_REPLAY_MEDIA_KIND_VIDEO';
  const { replayUpload } = await ask<{ replayUpload: { replayUploadId: string } }>(
    `POST ${own}/broadcasts/${broadcastId}/replay-uploads:initiate`,
    { kind, mime_type: 'video/webm', filename: 'tugs.webm', started_at },
  );
  const upload = `/organizer/conference-replay-uploads/${replayUpload.replayUploadId}`;
  const format = new WebMOutputFormat({ appendOnly: true });
  // Cut off the index, which is in the last 21 bytes, because browsers record without one.
  const video = (await recordingWith([1, 2, 3, 4], format, -0.001)).subarray(0, -21);
  // Makes sure that the uploaded video does not allow seeking. Otherwise a seekable replay would
  // not prove that the service has processed it.
  expect(isSeekable(Buffer.from(video), 'audio/webm')).toBe(false);
  // The first part has 100 bytes and the second has the rest. Part numbers start at 1, so index 0
  // becomes part 1.
  const parts = [video.subarray(0, 100), video.subarray(100)].map((bytes, index) => ({
    part_number: index + 1,
    size_bytes: bytes.length,
    content_md5: createHash('md5').update(bytes).digest('base64'),
    bytes,
  }));
  let address = '';
  // Leaves the bytes out of the request for the ticket, which needs only the number, size and
  // checksum. The bytes then go to the address in the ticket, together with its headers.
  for (const { bytes, ...part } of parts) {
    const { ticket } = await ask<{ ticket: { uploadUrl: string; headers: HeadersInit } }>(
      `POST ${upload}/parts/${part.part_number}:initiate`,
      part,
    );
    address = ticket.uploadUrl;
    const { headers } = ticket;
    const sent = await fetch(address, { method: 'PUT', headers, body: new Uint8Array(bytes) });
    expect(sent.status).toBe(200);
  }
  // The tests expect the 80 milliseconds given here to come back as the duration of the finished
  // video.
  return { upload, address, told: { parts, size_bytes: video.length, candidate_duration_ms: 80 } };
}

/** Returns a function that lists the files that were stored after this call. */
function filesFromNowOn() {
  // Remembers the names at the time of the call, because earlier tests leave files in the same
  // folder. A file that is deleted later disappears from the list again.
  const folder = join(client.folder, 'objects');
  const earlier = readdirSync(folder);
  return () =>
    readdirSync(folder)
      .filter((file) => !earlier.includes(file))
      .map((file) => join(folder, file));
}

test('joins the uploaded parts of a video to a replay in which players can seek', async () => {
  const broadcast = await openBroadcast('Tugs');
  const { own, shown, broadcastId } = broadcast;
  const { upload, told } = await sendVideo(broadcast);
  // Ends the broadcast before the upload is completed, so that the audience sees a replay that is
  // still being processed.
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  const seen = async () =>
    (await ask<{ detail: { broadcast: { replay?: { video?: object } } } }>(`GET ${shown}`)).detail
      .broadcast.replay?.video;
  expect(await seen()).toMatchObject({ status: 'CONFERENCE_REPLAY_MEDIA_STATUS_PROCESSING' });

  // Names only one of the two parts. The refusal must leave the upload usable, since the next
  // request completes it with both.
  await ask(`POST ${upload}:complete`, { ...told, parts: told.parts.slice(0, 1) }, 409);
  await ask(`POST ${upload}:complete`, told);
  await expect
    .poll(seen)
    .toMatchObject({ status: 'CONFERENCE_REPLAY_MEDIA_STATUS_READY', durationMs: '80' });
  const { access } = await ask<{ access: { parts: { playbackUrl: string }[] } }>(
    `GET ${shown}/broadcasts/${broadcastId}/replay-access?kind=CONFERENCE_REPLAY_MEDIA_KIND_VIDEO`,
  );
  const replay = await (await fetch(access.parts[0]!.playbackUrl)).arrayBuffer();
  expect(isSeekable(Buffer.from(replay), 'audio/webm')).toBe(true);
});

test('keeps the whole video of a device that has resumed a broadcast and adds its recording only after the upload', async () => {
  const broadcast = await openBroadcast('Ropes');
  const { own, broadcastId } = broadcast;
  // Two recorders stand for the recordings before and after the interruption.
  const [first, next] = [new TestRecorder(client), new TestRecorder(client)];
  const send = async (recorder: TestRecorder) =>
    ask(`POST ${own}:attach-moment`, { momentId: (await recorder.read()).momentId, broadcastId });
  await first.connect();
  await send(first);
  // The second recorder connects before the video starts but is attached only after its parts have
  // been sent. When the video arrives, the broadcast therefore knows only the first recording, and
  // the video must still keep its full 80 milliseconds.
  await next.connect();
  const { upload, told } = await sendVideo(broadcast);
  await send(next);
  await ask(`POST ${upload}:complete`, told);
  const seen = async () => (await ask<{ replayUpload: object }>(`GET ${upload}`)).replayUpload;
  const status = 'CONFERENCE_REPLAY_UPLOAD_STATUS_COMPLETED';
  await expect.poll(seen).toMatchObject({ status, durationMs: '80' });
});

test('keeps the whole video of a device whose sound arrives only after its broadcast', async () => {
  const broadcast = await openBroadcast('Winches');
  const { own, broadcastId } = broadcast;
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { momentId } = await recorder.read();
  await ask(`POST ${own}:attach-moment`, { momentId, broadcastId });
  const { upload, told } = await sendVideo(broadcast);
  // Replaces only `Date`, so real timers and the network go on working. `Date.now()` is already
  // shifted at the second call, so the shifts add up: 60 seconds and then 6 more make 66.
  const later = (ms: number) => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms });
  // Restores the clock even if the test fails, because later tests run in the same process.
  onTestFinished(() => void vi.useRealTimers());
  later(60_000);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  later(6000);
  await ask(`POST ${upload}:complete`, told);
  // The sound is sent only now, after the broadcast has ended and the upload has been completed.
  recorder.record('.'.repeat(50));
  await recorder.control('STOP');
  await recorder.seal('STOP');
  const seen = async () => (await ask<{ replayUpload: object }>(`GET ${upload}`)).replayUpload;
  const status = 'CONFERENCE_REPLAY_UPLOAD_STATUS_COMPLETED';
  await expect.poll(seen).toMatchObject({ status, durationMs: '80' });
});

test('tries a video that could not be processed again after a restart', async () => {
  const broadcast = await openBroadcast('Derricks');
  const { own, shown, broadcastId } = broadcast;
  const files = filesFromNowOn();
  const { upload, told } = await sendVideo(broadcast);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  // The list was started before the upload, so its first file is one of the uploaded parts.
  // Renaming it makes the processing fail without losing the data.
  const [part] = files();
  renameSync(part!, `${part}-lost`);
  // Keeps the expected error out of the output and also tells when the processing has failed.
  // Checking earlier could find the video merely unfinished.
  const failures = vi.spyOn(console, 'error').mockReturnValue();
  await ask(`POST ${upload}:complete`, told);
  await vi.waitFor(() => expect(failures).toHaveBeenCalled());
  const seen = async () => (await ask<{ detail: { broadcast: object } }>(`GET ${shown}`)).detail;
  expect((await seen()).broadcast).toBeUndefined();
  // Puts the part back during the restart. No further request completes the upload, so the service
  // must take up the video by itself.
  await client.restart(() => renameSync(`${part}-lost`, part!));
  const status = 'CONFERENCE_REPLAY_MEDIA_STATUS_READY';
  await expect.poll(seen).toMatchObject({ broadcast: { replay: { video: { status } } } });
});

test('plays videos in the order of the recordings to which they belong, and deletes them with their recording', async () => {
  const broadcast = await openBroadcast('Nets');
  const { own, shown, broadcastId } = broadcast;
  // Gives times after 9:00 UTC on a fixed day, so that the order depends on the minutes and not on
  // the speed of the test.
  const at = (minute: number) => new Date(Date.UTC(2030, 0, 1, 9, minute));
  const recordings: string[] = [];
  for (const minute of [0, 10]) {
    const recorder = new TestRecorder(client, {
      managedMomentOccurredAt: timestampFromDate(at(minute)),
    });
    await recorder.connect();
    const { momentId } = await recorder.read();
    await ask(`POST ${own}:attach-moment`, { momentId, broadcastId });
    await recorder.control('STOP');
    await recorder.seal('STOP');
    recordings.push(momentId);
  }
  const uploads: string[] = [];
  // Uploads in reverse order: the video of 9:11 belongs to the recording of 9:10, and the video of
  // 9:01 to that of 9:00. Index 0 in `uploads` is thus the later video, and the replay must play
  // `[1, 0]`.
  for (const minute of [11, 1]) {
    const { upload, told } = await sendVideo(broadcast, at(minute).toISOString());
    await ask(`POST ${upload}:complete`, told);
    uploads.push(upload.split('/').at(-1)!);
  }
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  const replay = `${shown}/broadcasts/${broadcastId}/replay-access?kind=CONFERENCE_REPLAY_MEDIA_KIND_VIDEO`;
  // Calls the client directly because the replay may not be available yet, and a missing `access`
  // counts as no parts. Each address is turned into the index of the upload whose ID it contains.
  const seen = async () => {
    const { body } = await client.ask(`GET ${replay}`);
    const { parts = [] } = (body as { access?: { parts: { playbackUrl: string }[] } }).access ?? {};
    return parts.map(({ playbackUrl }) => uploads.findIndex((id) => playbackUrl.includes(id)));
  };
  await expect.poll(seen).toEqual([1, 0]);
  // Deleting the recording of 9:10 takes the video of 9:11 with it, so only index 1 remains.
  await ask(`DELETE /moments/${recordings[1]}`);
  expect(await seen()).toEqual([1]);
  // The next video still gets the highest number, although a deleted video has left a gap.
  const { upload, address } = await sendVideo(broadcast, at(2).toISOString());
  // Counting the one remaining video would give 2 here instead of 3.
  expect(await ask(`GET ${upload}`)).toMatchObject({ replayUpload: { replayPartNumber: 3 } });
  await ask(`DELETE /moments/${recordings[0]}`);
  // The upload of 9:02 was never completed. It belongs to the deleted recording too, so its
  // address no longer accepts data.
  expect((await fetch(address, { method: 'PUT', body: 'late' })).status).toBe(403);
});

test('deletes a video if its broadcast is deleted while the video is being processed', async () => {
  const files = filesFromNowOn();
  // Recognizes the result of the processing: the uploaded parts do not allow seeking, and names
  // ending in `.part` are skipped.
  const isFinished = (file: string) =>
    !file.endsWith('.part') && isSeekable(readFileSync(file), 'audio/webm');
  const broadcast = await openBroadcast('Ferries');
  const { own, broadcastId } = broadcast;
  const { upload, told } = await sendVideo(broadcast);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await ask('POST /__local/hold-processing', {});
  await ask(`POST ${upload}:complete`, told);
  // Waits until the finished file exists while the processing is held. Deleting the broadcast at
  // this moment shows whether that file is cleaned up although the upload is already gone.
  await expect.poll(() => files().some(isFinished)).toBe(true);
  await ask(`POST ${own}:detach-moment`, { broadcastId });
  await ask('POST /__local/release', {});
  await ask(`GET ${upload}`, undefined, 404);
  await expect.poll(files).toEqual([]);
});

test('offers no replay if its video is lost, and deletes all videos with the account', async () => {
  const files = filesFromNowOn();
  const broadcast = await openBroadcast('Pilots');
  const { own, shown, broadcastId } = broadcast;
  const finish = async () => {
    const { upload, told } = await sendVideo(broadcast);
    await ask(`POST ${upload}:complete`, told);
    const status = async () =>
      (await ask<{ replayUpload: { status: string } }>(`GET ${upload}`)).replayUpload.status;
    await expect.poll(status).toBe('CONFERENCE_REPLAY_UPLOAD_STATUS_COMPLETED');
  };
  await finish();
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  // The service may be deleting the uploaded parts at the same time.
  for (const file of files()) rmSync(file, { force: true });
  // The files are gone before the restart, so the service has to cope with a completed video that
  // it can no longer read.
  await client.restart();
  const replay = `${shown}/broadcasts/${broadcastId}/replay-access`;
  await ask(`GET ${replay}?kind=CONFERENCE_REPLAY_MEDIA_KIND_VIDEO`, undefined, 404);

  await finish();
  // This upload stays incomplete on purpose, so that its two parts are still stored when the
  // account is deleted.
  await sendVideo(broadcast);
  const live = await openBroadcast('Buoys');
  const pushed = await ask<Access>(`POST ${live.own}:join-media`, live);
  const { url } = pushed.access.cdnLive.pushEndpoints[0]!;
  await fetch(url, { method: 'PUT', body: 'picture' });
  await client.follow(`${shown}/chat:stream`, { message: 'Who pilots here?', idempotencyKey: 'k' });
  // Searches the files directly in the client's folder for the chat message, which shows whether
  // text of the account remains on disk. Subfolders such as `objects` are skipped.
  const isKept = () =>
    readdirSync(client.folder, { withFileTypes: true })
      .filter((file) => file.isFile())
      .some(({ name }) => readFileSync(join(client.folder, name)).includes('Who pilots here?'));
  const kept = () => [files().length, isKept()];
  // The four files are one finished video, two parts of the incomplete upload and one live file.
  // Polling allows for files that are still being removed.
  await expect.poll(kept).toEqual([4, true]);
  await ask('DELETE /users/me');
  await expect.poll(kept).toEqual([0, false]);
});
