import { expect } from 'vitest';
import { create } from '#schema/runtime.ts';
import {
  RealtimeTranscribeClientMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { decodeRealtimeMessage, encodeRealtimeMessage, transcribePath } from './messages.ts';
import { ManagedRecording } from './managedRecording.ts';
import { confirmTransport } from './steps/attach.ts';
import { receiveSnapshot } from './snapshots.ts';
import { captureFrame } from './device/captureFrame.ts';
import { recoverAudioPage } from './device/audioPages.ts';
import { retainedRecordings } from './device/retained.ts';
import { rememberStart, startOptionsOf } from './startOptions.ts';

const sampleRate = 16_000;
const frameBytes = 6400;
/** So many wait to be stored without filling the queue. */
const framesAtOnce = 30;

/** Records for a browser test as a page does: it stores each frame, and sends what is stored. */
export class TestDevice {
  socket?: WebSocket;
  #sent = 0n;

  constructor(readonly managed = new ManagedRecording(1, sampleRate)) {}

  /** Connects to the service, which then knows the recording. */
  async connect(): Promise<WebSocket> {
    const { managed } = this;
    managed.transportGeneration = 0n;
    const socket = await openStream(transcribePath, streamSubprotocols.realtimeTranscribe);
    this.socket = socket;
    socket.addEventListener('message', ({ data }) => {
      const event = decodeRealtimeMessage(data)?.event;
      if (event?.case === 'captureGrant') confirmTransport(managed, event.value.generation);
      if (event?.case === 'recordingState') receiveSnapshot(managed, event.value);
    });
    await new Promise((resolve) => socket.addEventListener('open', resolve));
    const start = create(RealtimeTranscribeClientMessageSchema, {
      type: TranscribeMessageType.START,
      sessionId: managed.id,
      title: 'Planning',
      managedMoment: true,
      managedMomentIdempotencyKey: managed.id,
      managedMomentOccurredAt: dateTextToTimestamp('2026-03-05T10:00:00Z'),
      ...startOptionsOf(managed),
    });
    rememberStart(managed, start);
    socket.send(encodeRealtimeMessage(start));
    await expect.poll(() => managed.captureReady && managed.transportReady).toBe(true);
    return socket;
  }

  /** Captures so many frames of 200 ms. They are stored, but not sent. */
  async record(frames: number): Promise<void> {
    const { managed } = this;
    for (let frame = 0; frame < frames; frame += 1) {
      const sequence = managed.kept.transportSequence + 1n;
      const pcm = new Uint8Array(frameBytes).fill(Number(sequence % 100n));
      const { durable } = captureFrame(managed, pcm, sequence, Number(managed.cursor.mediaEndMs));
      // A failure is told by the next line that waits.
      durable.catch(() => {});
      if (frame % framesAtOnce === 0) await managed.queue.flush();
    }
    await managed.queue.flush();
  }

  /** Sends what is stored, or only the first of it. */
  async send(limit = Infinity): Promise<void> {
    const frames = await recoverAudioPage(this.managed, this.#sent);
    for (const { sequence, audio, recordingInput } of frames.slice(0, limit)) {
      const type = TranscribeMessageType.AUDIO;
      const { id: sessionId } = this.managed;
      const message = { type, sessionId, sequence, audio, recordingAudio: recordingInput };
      this.socket!.send(encodeRealtimeMessage(message));
      this.#sent = sequence;
    }
  }

  /** The page is gone. The next one finds what it left. */
  lose(): TestDevice {
    const { id } = this.managed;
    this.socket?.close();
    this.managed.dispose();
    const left = retainedRecordings(1).find((managed) => managed.id === id);
    return new TestDevice(left!);
  }
}
