import { expect } from 'vitest';
import { create } from '#schema/runtime.ts';
import {
  RealtimeTranscribeClientMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { recoverAudioPage } from './device/audioPages.ts';
import { captureFrame } from './device/captureFrame.ts';
import { newRecording } from './device/newRecording.ts';
import { readRecording } from './device/readRecordings.ts';
import { keptRecordingPrefix, type StoredRecording } from './device/storedRecording.ts';
import type { RecordingControlOwnership } from './hold/controlLease.ts';
import { ManagedRecording } from './managedRecording.ts';
import { decodeRealtimeMessage, encodeRealtimeMessage, transcribePath } from './messages.ts';
import { receiveSnapshot } from './snapshots.ts';
import { rememberStart, startOptionsOf } from './startOptions.ts';
import { confirmTransport } from './steps/attach.ts';

const sampleRate = 16_000;
const frameBytes = 6400;
/** The queue has room for this many frames while they are being stored. */
const framesAtOnce = 30;

/** Changes what this device has stored about a lost recording of user 1. */
export function changeRecord(
  id: string,
  changes: object | ((record: StoredRecording) => object),
): void {
  const key = keptRecordingPrefix(1) + id;
  const record = JSON.parse(localStorage.getItem(key)!) as StoredRecording;
  const changed = typeof changes === 'function' ? changes(record) : changes;
  localStorage.setItem(key, JSON.stringify({ ...record, ...changed }));
}

/** Returns a control without a lock, because several devices of a test may have the same recording. */
function controlWithoutLock(): RecordingControlOwnership {
  const end = new AbortController();
  const { signal } = end;
  return { signal, isOwned: () => !signal.aborted, release: () => end.abort() };
}

/** Creates a new recording without a lock. */
export function newTestRecording(userId = 1): ManagedRecording {
  const managed = new ManagedRecording(userId, newRecording(sampleRate), controlWithoutLock());
  managed.save();
  return managed;
}

/** Records in browser tests like a page: stores each frame, and then sends the stored frames. */
export class TestDevice {
  socket?: WebSocket;
  #sent = 0n;

  constructor(readonly managed = newTestRecording()) {}

  /** Connects to the service, and starts the recording there. */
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
      managedMomentTimeZone: 'Europe/Paris',
      ...startOptionsOf(managed),
    });
    rememberStart(managed, start);
    socket.send(encodeRealtimeMessage(start));
    await expect.poll(() => managed.captureReady && managed.transportReady).toBe(true);
    return socket;
  }

  /** Captures this many frames, by default of 200 ms each. Stores them, but doesn't send them. */
  async record(frames: number, bytes = frameBytes): Promise<void> {
    const { managed } = this;
    for (let frame = 0; frame < frames; frame += 1) {
      const sequence = managed.kept.transportSequence + 1n;
      const pcm = new Uint8Array(bytes).fill(Number(sequence % 100n));
      const { durable } = captureFrame(managed, pcm, sequence, Number(managed.cursor.mediaEndMs));
      // Ignore the failure here, because `flush` throws it, too.
      durable.catch(() => {});
      if (frame % framesAtOnce === 0) await managed.sound.flush();
    }
    await managed.sound.flush();
  }

  /** Sends the stored frames, or only the first ones. */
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

  /** Simulates the loss of the page. Returns the device as the next page finds it. */
  lose(): TestDevice {
    const { id } = this.managed;
    this.socket?.close();
    this.managed.dispose();
    return new TestDevice(new ManagedRecording(1, readRecording(1, id)!, controlWithoutLock()));
  }
}
