/*
 * Plays the part of a recording device in tests: it opens the socket, numbers and sends frames of
 * sound, and sends controls and takeovers as requests. Recorded frames first wait in a queue, from
 * which they are sent or dropped, and sent ones are kept so that they can be repeated after a
 * reconnection. The cursor, segment and generation are shared by all these steps, so `connect`
 * must come before any sending, and `goOn` before recording into a new segment.
 */
import { createHash, randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { expect } from 'vitest';
import {
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { TestClient } from '../testClient.ts';
import { frameMs, framesOf, sampleRate } from './testSound.ts';

type ClientMessage = MessageInitShape<typeof RealtimeTranscribeClientMessageSchema> & {
  $typeName?: undefined;
};

/**
 * The reply is JSON, in which 64-bit numbers are strings and a zero can be absent, hence the
 * optional `sequence`.
 */
interface State {
  momentId: string;
  runId: string;
  operation?: object;
  snapshot: {
    state: string;
    stateRevision: string;
    updatedAt: string;
    pauseReason?: string;
    pendingControl?: { operationId: string };
    watermarks: { durableAudio: { sequence?: string; mediaEndMs?: string } };
  };
}

/** Simulates a device that records. */
export class TestRecorder {
  readonly recording = { recordingId: randomUUID() };
  readonly captureToken = 'a secret of this device';
  /**
   * Zero means that the device doesn't know its generation yet, which the service accepts only
   * while its own generation is 1.
   */
  generation = 0;
  /** All frames that were recorded, including those that were never sent. */
  readonly sound: Uint8Array[] = [];
  /**
   * `sequence` starts again in each segment, but `mediaEndMs` counts from the beginning of the
   * recording.
   */
  #cursor = { segmentId: 'first', sequence: 0, mediaEndMs: 0 };
  #segment = { segmentId: 'first', mediaStartMs: 0n, sampleRate };
  #transportSequence = 0;
  #socket?: Awaited<ReturnType<TestRecorder['open']>>;
  readonly #late: ClientMessage[] = [];
  readonly #sent: ClientMessage[] = [];

  constructor(
    /** The service to which the device sends its recording. */
    public client: TestClient,
    private readonly start: ClientMessage = {},
    private readonly isLiveOnly = false,
  ) {}

  open() {
    return this.client.connect(
      '/ws/realtime/transcribe',
      'vorlane.v1.realtime-transcribe',
      RealtimeTranscribeClientMessageSchema,
      RealtimeTranscribeServerMessageSchema,
    );
  }

  async connect() {
    const socket = await this.open();
    this.#socket = socket;
    const { recording, captureToken } = this;
    const generation = BigInt(this.generation);
    const liveTranscriptionOnly = this.isLiveOnly;
    const place = { recording, generation, audioSegment: this.#segment };
    // `start` is spread first, so it can't replace the fields below.
    socket.send({
      ...this.start,
      type: TranscribeMessageType.START,
      sessionId: recording.recordingId,
      captureToken,
      recordingContext: { ...place, liveTranscriptionOnly },
    });
    // The grant is the first message of the current state, so its arrival shows that the service
    // accepted the start.
    await expect.poll(() => socket.messages[0]?.event.case).toBe('captureGrant');
    this.generation ||= 1;
    return socket;
  }

  /** Records sound, and sends it at once or, with `isLate`, at the next call of `sendLate`. */
  record(sound: string, isLate = false) {
    for (const audio of framesOf(sound)) {
      const { segmentId, sequence, mediaEndMs } = this.#cursor;
      // The cursor moves before the message is built, so it marks the end of the frame: the first
      // one has sequence 1 and ends at 200 ms. Frames that are dropped later keep their numbers,
      // which leaves a gap for the service to notice.
      this.#cursor = { segmentId, sequence: sequence + 1, mediaEndMs: mediaEndMs + frameMs };
      this.#transportSequence += 1;
      this.sound.push(audio);
      this.#late.push({
        type: TranscribeMessageType.AUDIO,
        sessionId: this.recording.recordingId,
        sequence: BigInt(this.#transportSequence),
        audio,
        recordingAudio: {
          generation: BigInt(this.generation),
          cursor: {
            segmentId,
            sequence: BigInt(this.#cursor.sequence),
            mediaEndMs: BigInt(this.#cursor.mediaEndMs),
          },
          payloadSha256: createHash('sha256').update(audio).digest(),
        },
      });
    }
    if (!isLate) this.sendLate();
  }

  sendLate() {
    const messages = this.#late.splice(0);
    this.#sent.push(...messages);
    for (const message of messages) this.#socket!.send(message);
  }

  /** Sends again the sound that the service has not received. */
  async sendMissing() {
    const { durableAudio } = (await this.read()).snapshot.watermarks;
    // The first message sent has sequence 1, so if 3 is stored, `slice(3)` begins with sequence 4.
    // This holds while `#sent` has the frames of a single segment without gaps.
    for (const message of this.#sent.slice(Number(durableAudio.sequence ?? 0))) {
      // A takeover may have changed the generation since the frame was first sent.
      const recordingAudio = { ...message.recordingAudio, generation: BigInt(this.generation) };
      this.#socket!.send({ ...message, recordingAudio } as ClientMessage);
    }
  }

  /** Drops the sound that waits for `sendLate`, or only its first frames. */
  lose(frames = this.#late.length) {
    this.#late.splice(0, frames);
  }

  async read(query = '') {
    const { body } = await this.client.ask(
      `GET /realtime/recordings/${this.recording.recordingId}${query}`,
    );
    return body as object as State;
  }

  /** Sends a control. The name of its action is also the id of the operation. */
  async control(action: string, change: object = {}) {
    // The revision is read just before sending, so the control expects the current state unless
    // `change` overrides it. Since the service finds receipts by operation and phase, a second
    // pause needs its own `operationId`.
    const { recording, captureToken, generation } = this;
    const { snapshot } = await this.read();
    const control = {
      recording,
      operationId: action,
      expectedStateRevision: snapshot.stateRevision,
      generation,
      action: `RECORDING_CONTROL_ACTION_${action}`,
      phase: 'RECORDING_CONTROL_PHASE_REQUEST',
      ...change,
    };
    return this.client.ask('POST /realtime/recordings:control', { control, captureToken });
  }

  /** Tells the service that no more audio follows, which completes a pause or stop. */
  async seal(action: string, operationId = action) {
    const phase = 'RECORDING_CONTROL_PHASE_CAPTURE_SEALED';
    // The boundary also counts frames that are still queued or lost. While connected, the service
    // waits up to three seconds for them.
    return (await this.control(action, { operationId, phase, boundary: this.#cursor })).body;
  }

  /** Continues the recording in a new segment of audio. */
  async goOn(action: string) {
    const segmentId = randomUUID();
    const { mediaEndMs } = this.#cursor;
    this.#segment = { segmentId, mediaStartMs: BigInt(mediaEndMs), sampleRate };
    // JSON can't hold a BigInt, so the start is a plain number here.
    const nextAudioSegment = { ...this.#segment, mediaStartMs: mediaEndMs };
    const reply = await this.control(action, { nextAudioSegment });
    // Time goes on while the sequence restarts: after five frames, the next one has sequence 1 and
    // ends at 1200 ms.
    this.#cursor = { segmentId, sequence: 0, mediaEndMs };
    return reply;
  }

  async attach(change: object = {}) {
    const { recording, captureToken } = this;
    const { snapshot } = await this.read();
    const expectedStateRevision = snapshot.stateRevision;
    // The fixed `operationId` makes a second call a repeated request, which changes nothing; pass
    // another one to take over again.
    const request = { recording, operationId: 'attach', captureToken, expectedStateRevision };
    const reply = await this.client.ask('POST /realtime/recordings:attach', {
      ...request,
      ...change,
    });
    const { generation } = (reply.body.captureGrant ?? {}) as { generation?: string };
    // A reply without a grant leaves the old generation in place.
    if (generation) this.generation = Number(generation);
    return reply;
  }
}
