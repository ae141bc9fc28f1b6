import type { MixingMessage } from './mixInWorker.ts';
import { paintPictures, type Picture, type PictureLayout, programSize } from './picture.ts';

const context = new OffscreenCanvas(programSize.width, programSize.height).getContext('2d', {
  alpha: false,
})!;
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
}

function begin(output: WritableStream<VideoFrame>, frameRate: number, background: string): void {
  const writer = output.getWriter();
  const paint = () => {
    if (hasChanged) paintPictures(context, background, layouts, pictureOf);
    hasChanged = false;
    const frame = new VideoFrame(context.canvas, { timestamp: performance.now() * 1000 });
    writer.write(frame).catch(() => frame.close());
  };
  paint();
  setInterval(paint, 1000 / frameRate);
}

self.onmessage = ({ data }: MessageEvent<MixingMessage>) => {
  hasChanged = true;
  if (data.step === 'begin') begin(data.output, data.frameRate, data.background);
  else if (data.step === 'show') show(data.id, data.frame);
  else ({ layouts } = data);
};
