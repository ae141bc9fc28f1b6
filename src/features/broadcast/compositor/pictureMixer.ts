import type { PictureLayout } from './picture.ts';

export interface MixingOptions {
  frameRate: number;
  /** A colour as styles write it. */
  background: string;
}

/** Paints several pictures into one, at an even pace, whatever they do. */
export interface PictureMixer {
  /** The same for as long as the mixer runs. */
  readonly track: MediaStreamTrack;
  /** From now on the picture of that name is what the stream shows; without one there is none. */
  show(id: string, stream: MediaStream | undefined): void;
  /** The first layout of which all pictures are there is painted. */
  arrange(layouts: readonly PictureLayout[]): void;
  stop(): void;
}
