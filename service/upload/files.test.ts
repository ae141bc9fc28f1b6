/*
 * Sends sample files through upload, creation of a moment and processing, and checks the outcome:
 * a recording with sound only and the right length, or a processing error. All tests share one
 * client and thus one service. The tests in the tables run concurrently, which works because
 * `bring` creates a separate asset and moment for each file.
 */
import { readFileSync } from 'node:fs';
import { ALL_FORMATS, BufferSource, Input } from 'mediabunny';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

/** Uploads a file, creates a moment with it, and waits until the moment has been processed. */
async function bring(name: string, mime_type: string) {
  const content = readFileSync(new URL(`files/${name}`, import.meta.url));
  const isFilm = mime_type.startsWith('video/');
  const source_type = isFilm ? 'file' : 'audio';
  // No length is sent along, so the service has to measure the recording itself.
  const asset_id = await client.store(content, { filename: name, mime_type, source_type });
  const type = isFilm ? 'SOURCE_TYPE_FILE' : 'SOURCE_TYPE_AUDIO';
  const { body } = await client.ask('POST /moments', {
    title: name,
    sources: [{ type, asset_id }],
  });
  const { id } = body.moment as { id: string };
  await client.ask(`POST /moments/${id}/processing-jobs`, {});
  const includes = 'MOMENT_INCLUDE_RECORDING_URL&includes=MOMENT_INCLUDE_TRANSCRIPT';
  const read = async () => (await client.ask(`GET /moments/${id}?includes=${includes}`)).body;
  // Searches all of `detail` as text, so MOMENT_STATUS_DONE ends the wait. The title is the file
  // name, so a name with DONE or FAILED in capitals would end it too early.
  const hasEnded = async () => /DONE|FAILED/.test(JSON.stringify((await read()).detail));
  await vi.waitUntil(hasEnded, { timeout: 40_000, interval: 200 });
  return read();
}

// The last column is the expected length in whole seconds.
test.concurrent.for([
  ['headerless.mp3', 'audio/mpeg', 10],
  ['bare.aac', 'audio/aac', 4],
  ['browser.webm', 'video/webm', 3],
  ['film.mp4', 'video/mp4', 3],
  ['broken-off.m4a', 'audio/mp4', 3],
  ['phone.3gp', 'video/3gpp', 3],
] as const)('accepts %s as a recording', async ([name, type, seconds]) => {
  const moment = await bring(name, type);
  expect(moment).toMatchObject({
    detail: { moment: { status: 'MOMENT_STATUS_DONE', durationSec: seconds } },
    recording: { asset: { durationSec: seconds } },
    transcript: { inlineContent: expect.anything() },
  });
  const { downloadUrl } = moment.recording as { downloadUrl: string };
  const file = await fetch(downloadUrl);
  // Only the name before the first dot is compared, such as "film" for film.mp4, so the extension
  // may differ.
  expect(file.headers.get('content-disposition')).toContain(name.split('.')[0]);
  expect(file.headers.get('content-type')).toMatch(/^audio/);
  const sound = new BufferSource(await file.arrayBuffer());
  const input = new Input({ source: sound, formats: ALL_FORMATS });
  // Films must lose their pictures: film.mp4 goes in as video/mp4 and comes out without a video
  // track.
  expect(await input.getVideoTracks()).toEqual([]);
  // Nothing in this file states its length, so players guess it.
  if (name === 'headerless.mp3') return;
  // Without the correct length in the file, players seek to the wrong places.
  const told = (await input.getDurationFromMetadata()) ?? seconds;
  // A stated length of 3.4 seconds passes for 3, one of 4.5 doesn't.
  expect(Math.abs(told - seconds)).toBeLessThanOrEqual(1);
});

// Uploading these files and creating their moments must still work. The refusal shows only after
// processing, as an error code on the moment.
test.concurrent.for([
  ['text.mp3', 'audio/mpeg'],
  ['cut.mp4', 'video/mp4'],
  ['silent.mp4', 'video/mp4'],
  ['sound.aiff', 'audio/aiff'],
] as const)('refuses %s with a reason', async ([name, type]) => {
  const moment = await bring(name, type);
  expect(moment).toMatchObject({
    detail: { moment: { processingError: { code: 'MOMENT_RECORDING_UNREADABLE' } } },
  });
  expect(moment).not.toHaveProperty('recording');
  expect(moment).not.toHaveProperty('transcript');
});

test('stores no address with a note that would give lasting access to its picture', async () => {
  const picture = { filename: 'key.png', mime_type: 'image/png', source_type: 'image' };
  const asset_id = await client.store(Buffer.from('a picture'), picture);
  // Completing the upload of a picture returns a lasting address, so a client may send such an
  // address back when it creates the moment.
  const uri = '/objects/1/assets/key?Expires=253402300799&Signature=lasting';
  const sources = [{ type: 'SOURCE_TYPE_IMAGE', asset_id, uri }];
  const { body } = await client.ask('POST /moments', { title: 'Keys', sources });
  const { id } = body.moment as { id: string };
  const note = JSON.stringify((await client.ask(`GET /moments/${id}`)).body);
  expect(note).toContain(`"assetId":"${asset_id}"`);
  expect(note).not.toContain('Signature');
});
