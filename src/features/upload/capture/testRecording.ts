import { onTestFinished } from 'vitest';
import { randomUuid } from '#base/random.ts';
import { resetSession } from '#transport/session/generation.ts';
import {
  prepareSegmentedRecordingCapture,
  type SegmentedRecordingCapture,
  type SegmentedRecordingOptions,
} from './segmentedCapture.ts';

const mimeType = 'audio/webm;codecs=opus';

/** Recording of the test browser's microphone. */
export interface TestRecording {
  capture: SegmentedRecordingCapture;
  /** Adds a chunk to the encoder's file. */
  append(chunk: Blob): void;
  /** Stops the encoder and returns its whole file. */
  stop(): Promise<Blob>;
}

export async function startRecording(
  options: Partial<SegmentedRecordingOptions> & { ownerId: number },
): Promise<TestRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  onTestFinished(() => stream.getTracks().forEach((track) => track.stop()));
  const capture = await prepareSegmentedRecordingCapture({
    stream,
    mimeType,
    filename: 'talk.webm',
    startedAt: new Date(),
    idempotencyKey: randomUuid(),
    target: {
      fallback: { title: 'Talk', occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: randomUuid() },
    },
    ...options,
  });
  const recorder = new MediaRecorder(stream, { mimeType });
  const file: Blob[] = [];
  const append = (chunk: Blob) => {
    file.push(chunk);
    capture.appendPrimaryChunk(chunk);
  };
  recorder.ondataavailable = ({ data }) => append(data);
  await capture.start();
  recorder.start(100);
  return {
    capture,
    append,
    stop: () =>
      new Promise((resolve) => {
        recorder.onstop = () => resolve(new Blob(file, { type: mimeType }));
        recorder.stop();
      }),
  };
}

/** Releases the lock and stops the encoders of a recording, as if its page had been closed. */
export async function closePage({ capture }: TestRecording): Promise<void> {
  capture.segments.abandon(new Error('The page is closed'));
  await capture.claim.release();
  resetSession();
}
