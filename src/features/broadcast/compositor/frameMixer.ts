import {
  paintPictures,
  type Picture,
  type PictureLayout,
  programSize,
  soundBehindMs,
} from './picture.ts';
import type { MixingOptions } from './pictureMixer.ts';

/** Paints several pictures into one, and writes the result into a stream at a constant frame rate. */
export class FrameMixer {
  readonly #context = new OffscreenCanvas(programSize.width, programSize.height).getContext('2d', {
    alpha: false,
  })!;
  readonly #writer: WritableStreamDefaultWriter<VideoFrame>;
  /**
   * The painted frames, the oldest first. The first one is sent until the second one is as old as the delay of the
   * sound.
   */
  readonly #waiting: VideoFrame[] = [];
  #timer?: ReturnType<typeof setTimeout>;
  layouts: readonly PictureLayout[] = [];
  /** Whether anything has changed since the pictures were last painted. If not, the canvas isn't painted again. */
  hasChanged = true;

  constructor(
    output: WritableStream<VideoFrame>,
    private readonly options: MixingOptions,
    private readonly pictureOf: (id: string) => Picture | undefined,
  ) {
    this.#writer = output.getWriter();
    this.#tick(performance.now());
  }

  arrange(layouts: readonly PictureLayout[]): void {
    this.layouts = layouts;
    this.hasChanged = true;
  }

  /** Computes the time of each frame from the planned time of the previous one, so that delays don't add up. */
  #tick(planned: number): void {
    const interval = 1000 / this.options.frameRate;
    const due = Math.max(planned + interval, performance.now() - interval);
    this.#timer = setTimeout(() => this.#tick(due), due - performance.now());
    this.#paint();
  }

  #paint(): void {
    const { background } = this.options;
    if (this.hasChanged) paintPictures(this.#context, background, this.layouts, this.pictureOf);
    this.hasChanged = false;
    const timestamp = performance.now() * 1000;
    this.#waiting.push(new VideoFrame(this.#context.canvas, { timestamp }));
    const isDue = (picture?: VideoFrame) =>
      picture !== undefined && picture.timestamp <= timestamp - soundBehindMs * 1000;
    while (isDue(this.#waiting[1])) this.#waiting.shift()!.close();
    // If no frame is old enough yet, send the first one, because players wait for a picture.
    const frame = new VideoFrame(this.#waiting[0]!, { timestamp });
    this.#writer.write(frame).catch(() => frame.close());
  }

  stop(): void {
    clearTimeout(this.#timer);
    for (const frame of this.#waiting) frame.close();
  }
}
