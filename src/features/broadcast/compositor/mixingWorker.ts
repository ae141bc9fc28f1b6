import { frameShrinker } from './frameShrinker.ts';
import {
  chooseLayout,
  paintPictures,
  type Picture,
  type PictureLayout,
  programSize,
  soundBehindMs,
} from './picture.ts';
import type { MixingOptions } from './pictureMixer.ts';

/** Messages from the page to the worker. */
export type MixingMessage =
  | ({ step: 'begin'; output: WritableStream<VideoFrame> } & MixingOptions)
  /** Replaces the frames of the picture with this id. Without `frames`, the picture is removed. */
  | { step: 'show'; id: string; frames?: ReadableStream<VideoFrame> }
  | { step: 'arrange'; layouts: readonly PictureLayout[] };

const context = new OffscreenCanvas(programSize.width, programSize.height).getContext('2d', {
  alpha: false,
})!;
/** The stream from which each picture gets its frames, by the picture's id. */
const followed = new Map<string, ReadableStream<VideoFrame> | undefined>();
const newest = new Map<string, VideoFrame>();
let layouts: readonly PictureLayout[] = [];
/** Whether anything has changed since the pictures were last painted. If not, the canvas isn't painted again. */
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
  followed.set(id, frames);
  show(id);
  if (!frames) return;
  const isShown = () => followed.get(id) === frames;
  const shrink = frameShrinker();
  const reader = frames.getReader();
  for (let next = await reader.read(); next.value; next = await reader.read()) {
    const { value } = next;
    const place = chooseLayout(layouts, pictureOf)?.find((one) => one.id === id)?.place;
    // If a frame can't be shrunk, the previous frame stays visible.
    const frame = place ? await shrink(value, place).catch(() => value.close()) : value;
    if (frame && isShown()) show(id, frame);
    else frame?.close();
  }
}

function begin(output: WritableStream<VideoFrame>, { frameRate, background }: MixingOptions): void {
  const writer = output.getWriter();
  const waiting: VideoFrame[] = [];
  const paint = () => {
    if (hasChanged) paintPictures(context, background, layouts, pictureOf);
    hasChanged = false;
    const timestamp = performance.now() * 1000;
    waiting.push(new VideoFrame(context.canvas, { timestamp }));
    const isDue = (picture?: VideoFrame) =>
      picture !== undefined && picture.timestamp <= timestamp - soundBehindMs * 1000;
    while (isDue(waiting[1])) waiting.shift()!.close();
    // If no frame is old enough yet, send the first one, because players wait for a picture.
    const frame = new VideoFrame(waiting[0]!, { timestamp });
    writer.write(frame).catch(() => frame.close());
  };
  const interval = 1000 / frameRate;
  let due = performance.now();
  /** Computes the time of each frame from the planned time of the previous one, so that delays don't add up. */
  const tick = () => {
    due = Math.max(due + interval, performance.now() - interval);
    setTimeout(tick, due - performance.now());
    paint();
  };
  tick();
}

self.onmessage = ({ data }: MessageEvent<MixingMessage>) => {
  if (data.step === 'begin') begin(data.output, data);
  else if (data.step === 'show') follow(data.id, data.frames).catch(() => {});
  else ({ layouts } = data);
  hasChanged = true;
};
