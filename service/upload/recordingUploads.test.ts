import { createHash } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

interface Ticket {
  uploadUrl: string;
  method: string;
  headers?: Record<string, string>;
  formFields?: Record<string, string>;
}

async function begin() {
  const about = { filename: 'talk.mp3', segment_mime_type: 'audio/mpeg' };
  const { recordingUpload } = (await ask('POST /recording-uploads', about)).body;
  return `/recording-uploads/${(recordingUpload as { recordingUploadId: string }).recordingUploadId}`;
}

/** What the finished upload has become. */
async function contentOf({ recordingUpload }: Record<string, unknown>) {
  const { asset } = recordingUpload as { asset: { id: string } };
  const { downloadUrl } = (await ask(`GET /moment-assets/${asset.id}/download-url`)).body;
  return (await fetch(String(downloadUrl))).text();
}

test('a recording arrives in parts, of which a damaged one is sent again', async () => {
  const upload = await begin();
  const send = async (part_number: number, text: string, sent = text) => {
    const content_md5 = createHash('md5').update(text).digest('base64');
    const wanted = { part_number, size_bytes: text.length, content_md5 };
    const { ticket } = (await ask(`POST ${upload}/multipart/parts:ticket`, wanted)).body;
    const { uploadUrl, method, headers } = ticket as Ticket;
    return (await fetch(uploadUrl, { method, headers, body: sent })).status;
  };
  expect(await send(2, 'world')).toBe(200);
  expect(await send(1, 'Hello ', 'Hallo ')).toBe(400);
  const parts = [{ part_number: 1 }, { part_number: 2 }];
  const complete = () => ask(`POST ${upload}/multipart:complete`, { parts });
  expect((await complete()).status).toBe(409);
  expect(await send(1, 'Hello ')).toBe(200);
  const [{ body }, again] = [await complete(), await complete()];
  expect(await contentOf(body)).toBe('Hello world');
  // A client that lost the answer asks once more.
  expect(again.body).toEqual(body);
  expect((await ask(`POST ${upload}:abort`, {})).body.code).toBe('RECORDING_UPLOAD_INVALID_STATE');
});

test('a recording arrives in segments, of which a damaged one is sent again', async () => {
  const upload = await begin();
  const send = async (sequence: number, text: string, sent = text) => {
    const sha256 = createHash('sha256').update(text).digest('hex');
    const wanted = { sequence, sha256, size_bytes: text.length };
    const initiate = async () => (await ask(`POST ${upload}/segments:initiate`, wanted)).body;
    const { uploadUrl, method, formFields } = (await initiate()).ticket as Ticket;
    const form = new FormData();
    for (const [name, value] of Object.entries(formFields!)) form.append(name, value);
    form.append('file', new Blob([sent]));
    expect((await fetch(uploadUrl, { method, body: form })).status).toBe(204);
    const { segment } = (await ask(`GET ${upload}/segments/${sequence}`)).body;
    const { status } = segment as { status: string };
    const isAvailable = status === 'RECORDING_UPLOAD_SEGMENT_STATUS_AVAILABLE';
    if (isAvailable) expect(await initiate()).toMatchObject({ alreadyAvailable: true });
    return isAvailable;
  };
  const finish = () => ask(`POST ${upload}:finalize`, { expected_segment_count: 2 });
  expect(await send(1, 'One, ')).toBe(true);
  expect(await send(2, 'two', 'too')).toBe(false);
  expect((await finish()).body).toMatchObject({ code: 'RECORDING_SEGMENT_INVALID' });
  expect(await send(2, 'two')).toBe(true);
  expect(await contentOf((await finish()).body)).toBe('One, two');
});
