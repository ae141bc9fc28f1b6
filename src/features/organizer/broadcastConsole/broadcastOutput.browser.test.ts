import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { programDelayMs } from '#features/broadcast/programBehind.ts';
import { writeRecorder } from '#features/recorder/recorderStore.ts';
import { ConferenceReplayArchive } from '../replayUpload/replayArchive.ts';
import { BroadcastOutput } from './broadcastOutput.ts';

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

/** A broadcast whose picture is kept, and when that was paused and stopped. */
async function film() {
  const told: [what: string, atMs: number][] = [];
  const tell = (what: string) => vi.fn(async () => void told.push([what, performance.now()]));
  const archive = { opened: Promise.resolve(), pause: tell('pause'), resume: tell('resume') };
  const ends = { stop: tell('stop'), stopCapture: async () => {} };
  vi.spyOn(ConferenceReplayArchive, 'start').mockReturnValue({
    ...archive,
    ...ends,
  } as unknown as ConferenceReplayArchive);
  const program = document.createElement('canvas').captureStream();
  const output = new BroadcastOutput(() => {});
  output.publisher = {
    start: async () => {},
    stop() {},
    leaveAudience: () => true,
    recordingStream: () => program,
  };
  writeRecorder({ phase: 'recording' });
  await output.keepVideo({ conference_id: 1, session_id: 2, broadcast_id: 3 });
  return { output, told };
}

test('the video has what was said just before a pause and before the end, as the recording does', async () => {
  const { output, told } = await film();
  const pausedAt = performance.now();
  output.followPause('paused');
  await expect.poll(() => told).toHaveLength(1);
  output.followPause('recording');
  const endedAt = performance.now();
  await output.stop();
  expect(told.map(([what]) => what)).toEqual(['pause', 'resume', 'stop']);
  const [[, pause], , [, stop]] = told as [[string, number], unknown, [string, number]];
  // Timers may be early by a millisecond.
  expect(Math.min(pause - pausedAt, stop - endedAt)).toBeGreaterThan(programDelayMs - 2);
});
