import { frameShrinker } from './frameShrinker.ts';
import type { MixingMessage } from './mixInWorker.ts';
import {
  chooseLayout,
  paintPictures,
  type Picture,
  type PictureLayout,
  programSize,
} from './picture.ts';

const context = new OffscreenCanvas(programSize.width, programSize.height).getContext('2d', {
  alpha: false,
})!;
const followed = new Map<string, ReadableStreamDefaultReader<VideoFrame>>();
const newest = new Map<string, VideoFrame>();
let layouts: readonly PictureLayout[] = [];
/** A shared screen stands still for most of the time, and painting is dear. */
let hasChanged = true;

function pictureOf(id: string): Picture | undefined {
  const frame = newest.get(id);
  return frame && { image: frame, width: frame.displayWidth, height: frame.displayHeight };
}

function show(id: string, frame?: VideoFrame): void {
  newest.get(id)?.close();
  if (frame) newest.set(id, frame);
  else newest.delete(id);
  hasChanged = true;
}

async function follow(id: string, frames?: ReadableStream<VideoFrame>): Promise<void> {
  followed
    .get(id)
    ?.cancel()
    .catch(() => {});
  followed.delete(id);
  show(id);
  if (!frames) return;
  const reader = frames.getReader();
  followed.set(id, reader);
  const shrink = frameShrinker();
  for (let next = await reader.read(); next.value; next = await reader.read()) {
    const place = chooseLayout(layouts, pictureOf)?.find((one) => one.id === id)?.place;
    const frame = place ? await shrink(next.value, place) : next.value;
    if (followed.get(id) !== reader) return frame.close();
    show(id, frame);
  }
}

function begin(output: WritableStream<VideoFrame>, frameRate: number, background: string): void {
  const writer = output.getWriter();
  const paint = () => {
    if (hasChanged) paintPictures(context, background, layouts, pictureOf);
    hasChanged = false;
    const frame = new VideoFrame(context.canvas, { timestamp: performance.now() * 1000 });
    writer.write(frame).catch(() => frame.close());
  };
  const interval = 1000 / frameRate;
  let due = performance.now();
  /** A late picture does not make the next one late. */
  const tick = () => {
    paint();
    due = Math.max(due + interval, performance.now() - interval);
    setTimeout(tick, due - performance.now());
  };
  tick();
}

self.onmessage = ({ data }: MessageEvent<MixingMessage>) => {
  if (data.step === 'begin') begin(data.output, data.frameRate, data.background);
  else if (data.step === 'show') follow(data.id, data.frames).catch(() => {});
  else ({ layouts } = data);
  hasChanged = true;
};
