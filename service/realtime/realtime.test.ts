import { createHash, randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  RunEventSchema,
  StreamRunEventsRequestSchema,
} from '#schema/agent/summary/v1/run_events_pb.ts';
import { RecordingControlPhase } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  DictationClientMessageSchema,
  DictationServerMessageSchema,
} from '#schema/vorlane/recording/v1/dictation_pb.ts';
import {
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { TestClient } from '../testClient.ts';
import { frameMs, framesOf, sampleRate } from './testSound.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

const captureToken = 'a secret of this device';
const recordingId = randomUUID();
const recording = { recordingId };

/** What the device knows of its own recording. */
const device = { segmentId: 'first', sequence: 0, mediaEndMs: 0, generation: 0 };

const segment = () => ({
  segmentId: device.segmentId,
  mediaStartMs: BigInt(device.mediaEndMs),
  sampleRate,
});

async function connect() {
  const socket = await client.connect(
    '/ws/realtime/transcribe',
    'vorlane.v1.realtime-transcribe',
    RealtimeTranscribeClientMessageSchema,
    RealtimeTranscribeServerMessageSchema,
  );
  const generation = BigInt(device.generation);
  socket.send({
    type: TranscribeMessageType.START,
    sessionId: recordingId,
    title: 'Tea',
    captureToken,
    recordingContext: { recording, generation, audioSegment: segment() },
  });
  await expect.poll(() => socket.messages[0]?.event.case).toBe('captureGrant');
  device.generation ||= 1;
  return socket;
}

/** Sends what the microphone hears. */
function record({ send }: Awaited<ReturnType<typeof connect>>, sound: string) {
  for (const audio of framesOf(sound)) {
    device.sequence += 1;
    device.mediaEndMs += frameMs;
    send({
      type: TranscribeMessageType.AUDIO,
      sessionId: recordingId,
      audio,
      recordingAudio: {
        generation: BigInt(device.generation),
        cursor: {
          segmentId: device.segmentId,
          sequence: BigInt(device.sequence),
          mediaEndMs: BigInt(device.mediaEndMs),
        },
        payloadSha256: createHash('sha256').update(audio).digest(),
      },
    });
  }
}

const read = async () =>
  (await ask(`GET /realtime/recordings/${recordingId}`)).body as object as Recording;

interface Recording {
  momentId: string;
  runId: string;
  snapshot: { state: string; stateRevision: string; watermarks: { durableAudio: object } };
}

/** Asks for a change. One that ends the audio is sealed when the last of it has arrived. */
async function control(action: string, phase = 'REQUEST', change: object = {}) {
  const { snapshot } = await read();
  const wanted = {
    recording,
    operationId: action,
    expectedStateRevision: snapshot.stateRevision,
    generation: device.generation,
    action: `RECORDING_CONTROL_ACTION_${action}`,
    phase: `RECORDING_CONTROL_PHASE_${phase}`,
    ...change,
  };
  return ask('POST /realtime/recordings:control', { control: wanted, captureToken });
}

async function seal(action: string) {
  const { segmentId, sequence, mediaEndMs } = device;
  await control(action);
  const boundary = { segmentId, sequence, mediaEndMs };
  return (await control(action, 'CAPTURE_SEALED', { boundary })).body;
}

test('a recording survives a pause, a restart of the service and a lost connection, and becomes a moment', async () => {
  const first = await connect();
  record(first, '..xxxx....');
  const linesOf = ({ messages }: typeof first) =>
    messages.flatMap(({ event }) =>
      event.case === 'transcribe' && event.value.payload.case === 'segment'
        ? [event.value.payload.value]
        : [],
    );
  await expect.poll(() => linesOf(first)).toMatchObject([{ startMs: 400n, endMs: 1200n }]);
  expect(await seal('PAUSE')).toMatchObject({
    snapshot: {
      state: 'RECORDING_STATE_PAUSED',
      watermarks: { durableAudio: { sequence: '10', mediaEndMs: '2000' } },
    },
  });

  await client.restart();
  const { snapshot, momentId, runId } = await read();
  const attach = { recording, expectedStateRevision: snapshot.stateRevision, captureToken };
  const stranger = await ask('POST /realtime/recordings:attach', { ...attach, captureToken: 'x' });
  expect(stranger.status).toBe(403);
  const { captureGrant } = (await ask('POST /realtime/recordings:attach', attach)).body;
  device.generation = Number((captureGrant as { generation: string }).generation);
  expect((await ask('POST /realtime/recordings:attach', attach)).status).toBe(409);

  const second = await connect();
  Object.assign(device, { segmentId: 'second', sequence: 0 });
  const nextAudioSegment = { ...segment(), mediaStartMs: device.mediaEndMs };
  expect((await control('RESUME', 'REQUEST', { nextAudioSegment })).status).toBe(200);
  record(second, 'xxxxx');
  await expect
    .poll(async () => (await read()).snapshot.watermarks.durableAudio)
    .toMatchObject({ segmentId: 'second', sequence: '5' });
  expect((await ask('GET /realtime/recording-sessions')).body.sessions).toHaveLength(1);
  expect(await seal('STOP')).toMatchObject({
    snapshot: { state: 'RECORDING_STATE_STOPPED', stopReceipt: { boundary: { sequence: '5' } } },
  });
  // A device that missed the receipt tells once more that it has stopped.
  second.send({
    type: TranscribeMessageType.STOP,
    sessionId: recordingId,
    recordingControl: { operationId: 'STOP', phase: RecordingControlPhase.CAPTURE_SEALED },
  });
  expect((await ask('GET /realtime/recording-sessions')).body).toEqual({});

  const observer = await client.connect(
    `/ws/summary/runs/${runId}/events`,
    'vorlane.v1.summary-run-events',
    StreamRunEventsRequestSchema,
    RunEventSchema,
  );
  observer.send({});
  expect(await observer.closed).toBe(1000);
  const seen = observer.messages.map(({ event }) => event.case);
  expect(seen.filter((each) => each === 'asrFinal')).toHaveLength(2);
  expect(seen.filter((each) => each === 'sessionCompleted')).toHaveLength(1);
  expect(seen.at(-1)).toBe('sessionCompleted');

  await expect
    .poll(async () => (await ask(`GET /moments/${momentId}`)).body, { timeout: 5000 })
    .toMatchObject({ detail: { moment: { title: 'Tea', status: 'MOMENT_STATUS_DONE' } } });
  const { transcript } = (await ask(`GET /moments/${momentId}/transcript`)).body;
  expect((transcript as { segments: object[] }).segments).toMatchObject([
    { startMs: '400' },
    { startMs: '2000', durationMs: '1000' },
  ]);
});

test('what is dictated arrives word by word, then as it was heard, and polished in the end', async () => {
  const { messages, closed, send } = await client.connect(
    '/ws/dictation',
    'vorlane.v1.dictation',
    DictationClientMessageSchema,
    DictationServerMessageSchema,
  );
  send({ frame: { case: 'start', value: { sampleRate } } });
  for (const value of framesOf('xxxx....xx')) send({ frame: { case: 'audio', value } });
  send({ frame: { case: 'stop', value: {} } });
  expect(await closed).toBe(1000);
  expect(messages[0]).toMatchObject({ event: { case: 'partial', value: { text: 'this' } } });
  const refinedText =
    'This is a sample conversation. The local service recognises no speech, so nobody said this.';
  expect(messages.at(-1)).toMatchObject({
    event: { case: 'completed', value: { refinedText, audioDurationMs: 2000 } },
  });
});
