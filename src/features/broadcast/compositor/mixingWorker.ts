import { FrameMixer } from './frameMixer.ts';
import { frameShrinker } from './frameShrinker.ts';
import { chooseLayout, type Picture, type PictureLayout, type Size } from './picture.ts';
import type { MixingOptions } from './pictureMixer.ts';
import { TrackPicture } from './trackPicture.ts';

/** Messages from the page to the worker. In the layouts, each picture has the id of its track. */
export type MixingMessage =
  | ({ step: 'begin'; mixer: string; output: WritableStream<VideoFrame> } & MixingOptions)
  | { step: 'arrange'; mixer: string; layouts: readonly PictureLayout[] }
  | { step: 'end'; mixer: string }
  | { step: 'follow'; track: string; frames: ReadableStream<VideoFrame> };

const mixers = new Map<string, FrameMixer>();
/** The newest picture of each track, by the id of the track. */
const pictures = new Map<string, TrackPicture>();

const pictureOf = (track: string): Picture | undefined => pictures.get(track)?.read();

/** Returns the largest place in which a mixer shows a track. */
function placeOf(track: string): Size | undefined {
  const places = [...mixers.values()]
    .flatMap(({ layouts }) => chooseLayout(layouts, (id) => pictures.has(id)) ?? [])
    .filter(({ id }) => id === track)
    .map(({ place }) => place);
  return places.toSorted((one, other) => other.width - one.width)[0];
}

function repaint(): void {
  for (const mixer of mixers.values()) mixer.hasChanged = true;
}

/** Reads the frames of a track until the track ends. */
async function readFrames(track: string, frames: ReadableStream<VideoFrame>): Promise<void> {
  const shrink = frameShrinker();
  const picture = new TrackPicture();
  const reader = frames.getReader();
  try {
    for (let next = await reader.read(); next.value; next = await reader.read()) {
      const { value } = next;
      const target = placeOf(track);
      // If a frame can't be shrunk, the previous frame stays visible.
      const frame = target ? await shrink(value, target).catch(() => value.close()) : value;
      if (!frame) continue;
      picture.show(frame);
      pictures.set(track, picture);
      repaint();
    }
  } finally {
    picture.close();
    pictures.delete(track);
    repaint();
  }
}

self.onmessage = ({ data }: MessageEvent<MixingMessage>) => {
  if (data.step === 'follow') readFrames(data.track, data.frames).catch(() => {});
  else if (data.step === 'begin')
    mixers.set(data.mixer, new FrameMixer(data.output, data, pictureOf));
  else if (data.step === 'arrange') mixers.get(data.mixer)?.arrange(data.layouts);
  else {
    mixers.get(data.mixer)?.stop();
    mixers.delete(data.mixer);
  }
};
