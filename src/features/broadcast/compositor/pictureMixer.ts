import type { PictureLayout } from './picture.ts';

export interface MixingOptions {
  frameRate: number;
  /** A CSS colour. */
  background: string;
}

/** Paints several pictures into one, at a constant frame rate. */
export interface PictureMixer {
  /** The mixed picture. The track stays the same until the mixer stops. */
  readonly track: MediaStreamTrack;
  /** Sets the stream of the picture with this id. Without a stream, the picture is removed. */
  show(id: string, stream: MediaStream | undefined): void;
  /** Sets the possible layouts. The mixer uses the first one whose pictures all exist. */
  arrange(layouts: readonly PictureLayout[]): void;
  stop(): void;
}
