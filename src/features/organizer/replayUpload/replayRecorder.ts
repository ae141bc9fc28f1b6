import { createRecorder } from '#features/microphone/audio/createRecorder.ts';

const mimeTypes = [
  'video/webm;codecs=vp8,opus',
  'video/webm;codecs=vp9,opus',
  'video/webm',
  'video/mp4;codecs=avc1.424028,mp4a.40.2',
  'video/mp4;codecs=avc1.42E01E,mp4a.40.2',
  'video/mp4',
];

const quality = {
  videoBitsPerSecond: 2_500_000,
  audioBitsPerSecond: 96_000,
  // The time between two key frames, in milliseconds. It is short, because players can only seek to key frames.
  videoKeyFrameIntervalDuration: 4000,
};

/** Creates a recorder for the program stream, in the first format that this browser supports. */
export function chooseReplayRecorder(stream: MediaStream): {
  recorder: MediaRecorder;
  mimeType: string;
} {
  if (typeof MediaRecorder === 'undefined')
    throw new Error('Video recording is not supported in this browser');
  for (const mimeType of mimeTypes) {
    if (!MediaRecorder.isTypeSupported(mimeType)) continue;
    try {
      const recorder = createRecorder(stream, { ...quality, mimeType });
      return { recorder, mimeType: recorder.mimeType || mimeType };
    } catch {
      // The browser supports the format, but can't record this stream in it.
    }
  }
  throw new Error('No supported conference video recording format is available');
}

/** Returns a name such as "conference-42-2026-01-02T03-04-05.678Z.webm". */
export function replayFilename(broadcastId: number, startedAtMs: number, mimeType: string): string {
  const time = new Date(startedAtMs).toISOString().replaceAll(':', '-');
  const extension = mimeType.startsWith('video/mp4') ? 'mp4' : 'webm';
  return `conference-${broadcastId}-${time}.${extension}`;
}
