import { spawn } from 'node:child_process';
import { createHash, randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { WebSocket } from 'ws';
import { create, toBinary } from '#schema/runtime.ts';
import {
  RealtimeTranscribeClientMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { Measurement } from './measure.ts';
import { withFolder } from './withFolder.ts';
import { BenchService } from './withService.ts';

const hours = 3;
const saves = 500;
const sampleRate = 16_000;
/** Returns a second of sound, either as loud as speech or almost silent. */
const frame = (isSpeech: boolean) =>
  new Uint8Array(new Int16Array(sampleRate).fill(isSpeech ? 5000 : 30).buffer);
const frames = [true, true, true, true, false].map(frame);
/** The number of bytes that may wait in the socket's buffer. More would fill the memory. */
const mostWaiting = 32_000_000;

/** Returns the size of the service's databases in bytes, without sound and backups. The service must be stopped. */
const sizeOf = (folder: string) =>
  ['vorlane.db', 'search.db'].reduce((sum, name) => sum + statSync(join(folder, name)).size, 0);

/**
 * Starts the service in a separate process. Otherwise, the work of the benchmark would delay the service's responses.
 */
async function startInOwnProcess(data: string) {
  const flags = ['--import', 'tsx', 'service/main.ts', '--data', data, '0'];
  const process_ = spawn(process.execPath, flags, { stdio: ['ignore', 'pipe', 'inherit'] });
  const [greeting] = (await once(process_.stdout, 'data')) as [Buffer];
  const [address] = /http:\S+/.exec(String(greeting))!;
  const stop = async () => {
    process_.kill();
    await once(process_, 'exit');
  };
  return { client: new BenchService(address), stop };
}

/** Signs in, and returns a function that sends requests as this user. */
async function signIn(client: BenchService, email: string) {
  const { accessToken } = await client.newSession(email);
  const ask = async <Answer>(call: string, body?: object) => {
    const [method, path] = call.split(' ');
    const answer = await fetch(`${client.address}/api/v1${path}`, {
      method,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${accessToken}` },
      body: JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`${call}: ${answer.status} ${await answer.text()}`);
    return (await answer.json()) as Answer;
  };
  return { accessToken, ask };
}

type User = Awaited<ReturnType<typeof signIn>>;

/** Sends hours of sound as fast as the service accepts it, and returns the id of the moment. */
async function record({ address }: BenchService, { accessToken, ask }: User) {
  const recording = { recordingId: randomUUID() };
  const sessionId = recording.recordingId;
  const captureToken = randomUUID();
  const segmentId = 'first';
  const path = `${address.replace('http', 'ws')}/api/v1/ws/realtime/transcribe`;
  const protocol = 'vorlane.v1.realtime-transcribe';
  const socket = new WebSocket(`${path}?access_token=${accessToken}`, protocol);
  await once(socket, 'open');
  const send = (message: MessageInitShape<typeof RealtimeTranscribeClientMessageSchema>) => {
    const schema = RealtimeTranscribeClientMessageSchema;
    socket.send(toBinary(schema, create(schema, message)));
  };
  const audioSegment = { segmentId, mediaStartMs: 0n, sampleRate };
  send({
    type: TranscribeMessageType.START,
    sessionId,
    captureToken,
    recordingContext: { recording, audioSegment },
  });
  await once(socket, 'message');
  const seconds = hours * 60 * 60;
  for (let second = 1; second <= seconds; second += 1) {
    const audio = frames[second % frames.length]!;
    const sequence = BigInt(second);
    const cursor = { segmentId, sequence, mediaEndMs: BigInt(second * 1000) };
    const payloadSha256 = createHash('sha256').update(audio).digest();
    const recordingAudio = { generation: 1n, cursor, payloadSha256 };
    send({ type: TranscribeMessageType.AUDIO, sessionId, sequence, audio, recordingAudio });
    while (socket.bufferedAmount > mostWaiting) await wait(10);
  }
  interface State {
    momentId: string;
    snapshot: { stateRevision: string; watermarks: { durableAudio: { sequence?: string } } };
  }
  const read = () => ask<State>(`GET /realtime/recordings/${sessionId}`);
  let state = await read();
  while (Number(state.snapshot.watermarks.durableAudio.sequence) < seconds) {
    await wait(200);
    state = await read();
  }
  for (const phase of ['REQUEST', 'CAPTURE_SEALED']) {
    const { stateRevision } = (await read()).snapshot;
    const control = {
      recording,
      operationId: 'stop',
      expectedStateRevision: stateRevision,
      generation: 1,
      action: 'RECORDING_CONTROL_ACTION_STOP',
      phase: `RECORDING_CONTROL_PHASE_${phase}`,
      boundary: { segmentId, sequence: seconds, mediaEndMs: seconds * 1000 },
    };
    await ask('POST /realtime/recordings:control', { control, captureToken });
  }
  return state.momentId;
}

/** Returns the longest time in milliseconds that another user waits for a response while `work` runs. */
async function longestWait({ ask }: User, work: () => Promise<unknown>) {
  // The first response of a service that has just started always takes longer, so it doesn't count.
  await ask('GET /users/me');
  let isDone = false;
  const done = work().finally(() => (isDone = true));
  let longest = 0;
  while (!isDone) {
    const began = performance.now();
    await ask('GET /users/me');
    longest = Math.max(longest, performance.now() - began);
    await wait(1);
  }
  await done;
  return longest;
}

interface Transcript {
  revision: string;
  segments: { segmentId: string; text: string }[];
}

/** Returns a whole transcript, loaded page by page. */
async function readTranscript({ ask }: User, id: string): Promise<Transcript> {
  const segments = [];
  let page = '';
  for (;;) {
    const { transcript, pageInfo } = await ask<{
      transcript: Transcript;
      pageInfo: { nextPageToken?: string };
    }>(`GET /moments/${id}/transcript?page.pageToken=${page}`);
    segments.push(...transcript.segments);
    page = pageInfo.nextPageToken ?? '';
    if (!page) return { ...transcript, segments };
  }
}

/** Saves a change of one line after the other, like a page that saves while its user types. */
async function edit({ ask }: User, id: string, { revision, segments }: Transcript) {
  for (let save = 0; save < saves; save += 1) {
    const { segmentId, text } = segments[save]!;
    await ask(`PATCH /moments/${id}/transcript`, {
      edits: [{ upsert: { segmentId, text: `${text} ${save}` } }],
      expectedTranscriptRevision: String(Number(revision) + save),
      idempotency: { key: randomUUID() },
    });
  }
}

const parts = ['DOCUMENT', 'LIVE_SUMMARY', 'LIVE_SUMMARY_SNAPSHOT', 'SPEAKER_MAP', 'TRANSCRIPT'];

/**
 * Measures how long a recording of three hours delays the requests of other users, and how much disk space it takes.
 */
export const measureLongConversation = (): Promise<Measurement[]> =>
  withFolder(async (data) => {
    let service = await startInOwnProcess(data);
    /** Restarts the service, so that its caches are empty before the next measurement. */
    async function restart() {
      await service.stop();
      const size = sizeOf(data);
      service = await startInOwnProcess(data);
      const [user, other] = await Promise.all(
        ['sam@example.com', 'new@example.com'].map((email) => signIn(service.client, email)),
      );
      return { size, user: user!, other: other! };
    }
    try {
      const before = await restart();
      const id = await record(service.client, before.user);
      const about = parts.map((part) => `includes=MOMENT_INCLUDE_${part}`).join('&');
      const open = ({ ask }: User, more = '') =>
        ask<{
          detail: { moment: { status: string } };
          recording?: { downloadUrl: string };
        }>(`GET /moments/${id}?${about}${more}`);
      while ((await open(before.user)).detail.moment.status !== 'MOMENT_STATUS_DONE')
        await wait(200);

      const recorded = await restart();
      const opened = await longestWait(recorded.other, () => open(recorded.user));
      const transcript = await readTranscript(recorded.user, id);
      const words = JSON.stringify(transcript).length;
      const played = await longestWait(recorded.other, async () => {
        const { recording } = await open(recorded.user, '&includes=MOMENT_INCLUDE_RECORDING_URL');
        for await (const _ of (await fetch(recording!.downloadUrl)).body!);
      });
      const written = await longestWait(recorded.other, () =>
        recorded.user.ask('POST /exports', {
          momentId: id,
          contentType: 'EXPORT_CONTENT_TYPE_TRANSCRIPT',
          format: 'EXPORT_FORMAT_PDF',
        }),
      );
      await edit(recorded.user, id, transcript);

      const edited = await restart();
      const deleted = await longestWait(edited.other, () =>
        edited.user.ask(`DELETE /moments/${id}`),
      );
      const after = await restart();
      const waited = (what: string, ms: number) => ({
        what: `Longest response time for another user while ${hours} hours of sound are ${what}`,
        value: `${ms.toFixed(0)} ms`,
        goal: 'at most 100 ms',
      });
      const grown = (what: string, size: number, goal: string) => ({
        what: `Growth of the databases ${what}, against the size of the transcript`,
        value: ((size - before.size) / words).toFixed(2),
        goal,
      });
      return [
        waited('opened', opened),
        waited('played', played),
        waited('exported as a PDF', written),
        waited('deleted', deleted),
        grown(`after ${hours} hours`, recorded.size, 'at most 3'),
        grown(`after ${saves} saves`, edited.size, 'at most 3'),
        grown('after their deletion', after.size, 'at most 0.2'),
      ];
    } finally {
      await service.stop();
    }
  });
