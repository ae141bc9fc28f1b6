import { onTestFinished } from 'vitest';
import { randomUuid } from '#base/random.ts';
import { resetSession } from '#transport/session/generation.ts';
import {
  prepareSegmentedRecordingCapture,
  type SegmentedRecordingCapture,
  type SegmentedRecordingOptions,
} from './segmentedCapture.ts';

const mimeType = 'audio/webm;codecs=opus';

/** A recording with the browser's own microphone, and the recorder whose file it keeps. */
export interface TestRecording {
  capture: SegmentedRecordingCapture;
  /** Adds to the recorder's file. */
  append(chunk: Blob): void;
  /** Gives the recorder's whole file. */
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

/** What a closed page leaves behind: its locks are free, and nothing of it runs any more. */
export async function closePage({ capture }: TestRecording): Promise<void> {
  capture.segments.abandon(new Error('The page is closed'));
  await capture.claim.release();
  resetSession();
}
