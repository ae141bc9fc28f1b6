/*
 * Exercises `BroadcastOutput` in a browser, with real media streams but a fake publisher and a
 * fake replay archive. `film` brings an output to the point where its video runs; the tests then
 * drive it through pausing, leaving, sending again and stopping. The recorder store is shared
 * between the tests, so they set the phase they need.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { loudness, playingStream } from '#features/microphone/sources/testSound.ts';
import { programDelayMs } from '#features/broadcast/programDelay.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { ConferenceReplayArchive } from '../replayUpload/replayArchive.ts';
import { BroadcastOutput } from './broadcastOutput.ts';
import { openBroadcastSound } from './broadcastSound.ts';
import { BroadcastVideo } from './broadcastVideo.ts';

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

/** Starts the video of a broadcast, and notes when the video is paused, resumed and stopped. */
async function film() {
  const events: [what: string, atMs: number][] = [];
  const note = (what: string) => vi.fn(async () => void events.push([what, performance.now()]));
  const archive = { opened: Promise.resolve(), pause: note('pause'), resume: note('resume') };
  const ends = { stop: note('stop'), stopCapture: async () => {} };
  // The cast hides that only these five members exist. If the video came to use another member of
  // the archive, it would be undefined here.
  const whole = { ...archive, ...ends } as unknown as ConferenceReplayArchive;
  vi.spyOn(ConferenceReplayArchive, 'start').mockReturnValue(whole);
  const program = document.createElement('canvas').captureStream();
  const onVideo = vi.fn();
  const output = new BroadcastOutput(new BroadcastVideo(onVideo));
  output.publisher = {
    start: async () => {},
    stop() {},
    recordingStream: () => program,
  };
  // `startVideo` stops the output again if the recorder isn't recording, so the phase must be set
  // first.
  writeRecorder({ phase: 'recording' });
  await output.startVideo({ conference_id: 1, session_id: 2, broadcast_id: 3 });
  return { output, events, onVideo, stopVideo: ends.stop };
}

test('pauses and stops the video with a delay, so that the last words are included', async () => {
  const { output, events } = await film();
  const pausedAt = performance.now();
  output.followPause({ phase: 'paused' });
  // The pause arrives with a delay. Waiting for it keeps the later resume and stop out of its
  // measurement.
  await expect.poll(() => events).toHaveLength(1);
  output.followPause({ phase: 'recording' });
  const endedAt = performance.now();
  await output.stop();
  expect(events.map(([what]) => what)).toEqual(['pause', 'resume', 'stop']);
  const [[, pause], , [, stop]] = events as [[string, number], unknown, [string, number]];
  // Timers may fire a millisecond early.
  expect(Math.min(pause - pausedAt, stop - endedAt)).toBeGreaterThan(programDelayMs - 2);
});

// The last column is the expected number of resumes. `maySendAgain` compares the reason strictly
// with `UNSPECIFIED`, so an undefined reason gives 0.
test.each([
  ['an interrupted recording resumes', RecordingPauseReason.UNSPECIFIED, 1],
  ['a recording that they had paused stays paused', undefined, 0],
])('when the organizer returns to the console, %s', async (_, pauseReason, times) => {
  const { output } = await film();
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  openBroadcastSound(microphone).play(microphone);
  // `leave` interrupts the recording only while the state is `sending`, a broadcast sound exists
  // and the recorder is recording, so all three hold by now.
  output.state = 'sending';
  output.leave();
  writeRecorder({ phase: 'paused', pauseReason });
  const resumeRecording = vi.spyOn(useRecorderStore.getState(), 'resumeRecording');
  // The store may still hold the spy of the previous row, so its counted calls are cleared.
  resumeRecording.mockReset().mockResolvedValue();
  // Only `enter` ends the state `left`, in which `sendAgain` would never resume.
  output.enter();
  await output.sendAgain({ conference_id: 1, session_id: 2, broadcast_id: 3 });
  expect(resumeRecording).toHaveBeenCalledTimes(times);
  writeRecorder({ phase: 'idle' });
});

test('after a sleep, records the microphone until the program stream has sound', async () => {
  // Browsers play no sound before the user has interacted with the page.
  await userEvent.click(document.body);
  const { output } = await film();
  const program = playingStream();
  const [voice] = program.getAudioTracks();
  // A disabled track delivers silence while the stream stays active, so the program exists but
  // can't be heard yet.
  voice!.enabled = false;
  output.publisher!.recordingStream = () => program;
  const microphone = playingStream();
  const sound = openBroadcastSound(microphone);
  sound.play(microphone);
  // The microphone is already playing, so that call isn't counted. The one call expected at the
  // end is the switch to the program.
  const play = vi.spyOn(sound, 'play');
  // With a stopped clock, the wait for sound can't time out.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  skipWaits(programDelayMs);
  // Not awaited here, because it stays pending until the program has sound.
  const coming = output.sendAgain({ conference_id: 1, session_id: 2, broadcast_id: 3 });
  await loudness(sound.stream);
  expect(play).not.toHaveBeenCalled();
  clock.mockRestore();
  voice!.enabled = true;
  await coming;
  expect(play).toHaveBeenCalledTimes(1);
  writeRecorder({ phase: 'idle' });
});

test('reports that the video is not fully uploaded', async () => {
  const { output, onVideo, stopVideo } = await film();
  // The archive holds this same mock, so the rejection takes effect although the video has already
  // started. `stop` still resolves, and the failure is reported through `onVideo`.
  stopVideo.mockRejectedValue(new TypeError('Failed to fetch'));
  await output.stop();
  await expect.poll(() => onVideo.mock.calls).toEqual([['conference.media.videoArchivePending']]);
});
