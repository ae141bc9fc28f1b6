import { ConferenceProgramCompositor } from '#features/broadcast/compositor/programCompositor.ts';
import { sendLive } from '#features/broadcast/push/local/sendLive.ts';
import { chooseReplayRecorder } from '#features/organizer/replayUpload/replayRecorder.ts';

const { mediaDevices } = navigator;
const camera = await mediaDevices.getUserMedia({ video: { width: 1280, height: 720 } });
const microphone = await mediaDevices.getUserMedia({ audio: true });
const screen = await mediaDevices.getDisplayMedia({ video: true });

const compositor = new ConferenceProgramCompositor();
compositor.update({ camera, screen, audio: [microphone] });
const program = compositor.stream();
const [picture] = program.getVideoTracks();
const [sound] = program.getAudioTracks();

const { recorder } = chooseReplayRecorder(program);
recorder.start(2000);
// The server at this address accepts every request and discards the body.
const stream = { picture: picture!, sound: sound!, frameRate: 15 };
await sendLive(`${location.hash.slice(1)}/index.m3u8`, stream, {
  retryCount: 3,
  retryDelay: 1000,
  onStarted: () => (document.title = 'Broadcasting'),
  onFailure: (failure) => console.error(failure),
});

/** Calls `note` for each frame of a track. Begins after the first frame, and ends after the given time. */
async function follow<Frame extends { close(): void }>(
  track: MediaStreamTrack,
  seconds: number,
  note: (frame: Frame) => void,
): Promise<void> {
  const { readable } = new MediaStreamTrackProcessor({
    track: track.clone() as MediaStreamVideoTrack,
  });
  const reader = (readable as unknown as ReadableStream<Frame>).getReader();
  (await reader.read()).value?.close();
  const ended = performance.now() + seconds * 1000;
  while (performance.now() < ended) {
    const { value } = await reader.read();
    if (!value) return;
    note(value);
    value.close();
  }
  await reader.cancel();
}

/** Returns the number of pictures per second in the broadcast, and how many seconds of sound it contains per second. */
async function countProgram(seconds: number) {
  let pictures = 0;
  let soundSeconds = 0;
  await Promise.all([
    follow<VideoFrame>(picture!, seconds, () => (pictures += 1)),
    follow<AudioData>(sound!, seconds, ({ duration }) => (soundSeconds += duration / 1_000_000)),
  ]);
  return { pictures: pictures / seconds, soundSeconds: soundSeconds / seconds };
}

Object.assign(globalThis, { countProgram });
