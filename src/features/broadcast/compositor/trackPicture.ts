import { type Picture, programSize } from './picture.ts';

/** The newest picture of a track. Its frame is converted and scaled only once, and then copied by all mixers. */
export class TrackPicture {
  readonly #context = new OffscreenCanvas(1, 1).getContext('2d', { alpha: false })!;
  /** The newest frame, until a mixer needs it. */
  #frame?: VideoFrame;

  show(frame: VideoFrame): void {
    this.#frame?.close();
    this.#frame = frame;
  }

  /** Returns the newest frame as a canvas, which isn't larger than the mixed picture. */
  read(): Picture {
    const { canvas } = this.#context;
    if (this.#frame) {
      const { displayWidth, displayHeight } = this.#frame;
      const scale = Math.min(
        1,
        programSize.width / displayWidth,
        programSize.height / displayHeight,
      );
      const width = Math.round(displayWidth * scale);
      const height = Math.round(displayHeight * scale);
      if (canvas.width !== width) canvas.width = width;
      if (canvas.height !== height) canvas.height = height;
      this.#context.drawImage(this.#frame, 0, 0, width, height);
      this.close();
    }
    return { image: canvas, width: canvas.width, height: canvas.height };
  }

  close(): void {
    this.#frame?.close();
    this.#frame = undefined;
  }
}
