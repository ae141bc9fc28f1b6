/*
 * Checks that one user can neither see nor change what belongs to another. Two users share one
 * running service: requests without a token act for the owner, and those with the token in
 * `stranger` for somebody else. Each test reads a resource as its owner, lets the stranger try the
 * listed calls, and reads it again to prove that nothing changed. The second test does the same
 * for a live recording, where the stranger also knows the token of the device.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { TestClient } from './testClient.ts';

const client = new TestClient();
const { ask } = client;
let stranger = '';

beforeAll(async () => {
  // The service has to run before anybody can sign in to it.
  await client.start();
  stranger = (await client.signIn('new@example.com')).accessToken;
});
afterAll(() => client.stop());

/** Returns a response without its signed addresses, which differ each time. */
async function read(path: string) {
  // The owner must get 200 here. After the calls of the stranger, this also shows that the
  // resource still exists.
  const { status, body } = await ask(`GET ${path}`);
  expect(status).toBe(200);
  return { ...body, downloadUrl: undefined, expiresAt: undefined };
}

/** Contains the members that all of the requests below need. */
const anything = {
  title: 'Taken',
  name: 'Taken',
  archived: true,
  content: { title: 'Taken' },
  expected_etag: '1',
  expected_transcript_revision: 1,
  expected_document_revision: 1,
  speakers: [{ speaker_id: 'speaker-1', display_name: 'Taken' }],
  final: { text: 'Taken' },
  realtime: { session_id: 'live' },
  moment_id: 1,
  format: 'EXPORT_FORMAT_MARKDOWN',
};

/**
 * Describes one kind of resource. To cover a new one, add an entry to `cases`, and add to
 * `anything` what its requests need.
 */
interface Case {
  /** The path of a resource, or the request that creates it and the member of the response that holds its id. */
  at: string | [call: string, id: string];
  /** The path below the resource that returns its content. */
  shows?: string;
  /**
   * Method and the rest of the path, separated by one space. The rest is appended to the address
   * as it is, so `POST :regenerate` becomes `POST /moments/1:regenerate`, and `PATCH ` with
   * nothing behind the space goes to the resource itself.
   */
  calls: string[];
}

const cases: Record<string, Case> = {
  moment: {
    at: '/moments/1',
    calls: [
      'PATCH ',
      'DELETE ',
      'POST /sources',
      'GET /transcript',
      'PATCH /transcript',
      'GET /speaker-review',
      'POST /speaker-corrections',
      'POST /processing-jobs',
      'POST :regenerate',
    ],
  },
  'summary run': {
    at: ['POST /summary/runs', 'runId'],
    calls: [
      'GET /bundle',
      'GET /transcript',
      'GET /observer-snapshot',
      'PATCH /speaker-map',
      'POST /events',
      'POST :complete',
      'POST :cancel',
    ],
  },
  summary: {
    at: '/summary/documents/document-1',
    calls: ['PUT /templates/section-1', 'DELETE /templates/section-1'],
  },
  'stored file': { at: '/moment-assets/1', shows: '/download-url', calls: [] },
  'recording upload': {
    at: ['POST /recording-uploads', 'recordingUploadId'],
    calls: [
      'GET /segments',
      'POST /segments:initiate',
      'GET /multipart/parts',
      'POST :finalize',
      'POST /multipart:initiate',
      'POST /multipart/parts:ticket',
      'POST /multipart:complete',
      'POST :abort',
    ],
  },
  export: { at: ['POST /exports', 'exportId'], shows: '/download', calls: [] },
  thread: {
    at: '/profile/chat/sessions/sample-thread-1',
    shows: '/messages',
    calls: [
      'GET /proposals',
      'POST :rename',
      'POST :set-archived',
      'POST :create-moment',
      'DELETE ',
    ],
  },
  project: {
    at: '/projects/sample-tool-library',
    calls: [
      'GET /members',
      'POST /invitations',
      'GET /moments',
      'POST /moments:link',
      'GET /snapshot/files',
      'POST /snapshot:prepareUpload',
      'POST /snapshot:commit',
      'POST /snapshot:read',
      'POST /devices',
      'GET /usage',
      'POST :leave',
      'PATCH ',
      'DELETE ',
    ],
  },
  task: { at: ['POST /todos', 'todoId'], calls: ['PUT ', 'DELETE '] },
  appointment: { at: ['POST /schedules', 'scheduleId'], calls: ['PUT ', 'DELETE '] },
};

test.each(Object.entries(cases))(
  'refuses to show or change a %s of another user',
  async (_, each) => {
    const { at, shows = '', calls } = each;
    let address = String(at);
    if (typeof at !== 'string') {
      // The owner creates the resource first. The id is searched in the response as text, so it is
      // found at whatever depth the member stands; with `POST /exports` and an id of 7, the
      // address would be `/exports/7`.
      const [call, member] = at;
      const made = JSON.stringify((await ask(call, anything)).body);
      address = `${call.split(' ')[1]}/${new RegExp(`"${member}":"([^"]+)"`).exec(made)![1]}`;
    }
    const before = await read(address + shows);
    // Reading the content comes first, and the calls that follow run in the listed order against
    // the same resource.
    for (const call of [`GET ${shows}`, ...calls]) {
      const [method, rest] = call.split(' ') as [string, string];
      // The body is the same for every call that isn't a GET, so that a refusal comes from the
      // owner check and not from a missing member.
      const body = method === 'GET' ? undefined : anything;
      const { status } = await ask(`${method} ${address}${rest}`, body, stranger);
      // Deleting something that doesn't exist is not an error.
      expect
        .soft([call, status])
        .toEqual([call, method === 'DELETE' && status === 200 ? 200 : 404]);
    }
    // This is what gives a DELETE answered with 200 its meaning: the owner must still find the
    // same content.
    expect(await read(address + shows)).toEqual(before);
  },
);

test('refuses to let users continue the recording of somebody else, even with the token of its device', async () => {
  const recording = { recordingId: 'made by the device' };
  const captureToken = 'the secret';
  // Opens a new socket for each attempt and returns the first event that the service sends.
  // Without a token it connects as the owner.
  const record = async (token?: string) => {
    const socket = await client.connect(
      '/ws/realtime/transcribe',
      'vorlane.v1.realtime-transcribe',
      RealtimeTranscribeClientMessageSchema,
      RealtimeTranscribeServerMessageSchema,
      token,
    );
    socket.send({
      type: TranscribeMessageType.START,
      sessionId: recording.recordingId,
      captureToken,
      recordingContext: { recording, audioSegment: { segmentId: 'first' } },
    });
    // The answer arrives some time after `send`, so wait for it before reading the message.
    await expect.poll(() => socket.messages[0]?.event.case).toBeDefined();
    return socket.messages[0]!.event;
  };
  // The owner has to go first, because this attempt creates the recording that the stranger then
  // tries to continue.
  expect(await record()).toMatchObject({ case: 'captureGrant' });
  const address = `/realtime/recordings/${encodeURIComponent(recording.recordingId)}`;
  const before = await read(address);
  // Same recording id and same capture token, but another user: the service answers as if the
  // recording didn't exist.
  expect(await record(stranger)).toMatchObject({
    case: 'error',
    value: { code: 'RECORDING_NOT_FOUND' },
  });
  for (const call of ['attach', 'heartbeat', 'control']) {
    // One body serves all three calls, as it contains the members of each of them.
    const body = { recording, captureToken, control: { recording } };
    expect((await ask(`POST /realtime/recordings:${call}`, body, stranger)).status).toBe(404);
  }
  expect(await read(address)).toEqual(before);
});
