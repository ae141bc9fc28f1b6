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
// The address takes everything, and keeps nothing.
const stream = { picture: picture!, sound: sound!, frameRate: 15 };
await sendLive(`${location.hash.slice(1)}/index.m3u8`, stream, {
  retryCount: 3,
  retryDelay: 1000,
  onStarted: () => (document.title = 'Broadcasting'),
  onFailure: (failure) => console.error(failure),
});

/** How many pictures a second there are, and how much of a second's sound. */
async function countProgram(seconds: number) {
  let pictures = 0;
  let heard = 0;
  const ended = Date.now() + seconds * 1000;
  const frames = new MediaStreamTrackProcessor({
    track: picture!.clone() as MediaStreamVideoTrack,
  });
  const sounds = new MediaStreamTrackProcessor({ track: sound!.clone() as MediaStreamAudioTrack });
  async function follow<Frame extends { close(): void }>(
    { readable }: { readable: ReadableStream<Frame> },
    note: (frame: Frame) => void,
  ) {
    const reader = readable.getReader();
    while (Date.now() < ended) {
      const { value } = await reader.read();
      if (!value) return;
      note(value);
      value.close();
    }
    await reader.cancel();
  }
  await Promise.all([
    follow(frames, () => (pictures += 1)),
    follow(sounds, ({ duration }) => (heard += duration / 1_000_000)),
  ]);
  return { pictures: pictures / seconds, heard: heard / seconds };
}

Object.assign(globalThis, { countProgram });
