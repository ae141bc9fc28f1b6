/** A piece of captured sound, before `admitFrame` decides whether to use it. */
export interface CapturedFrame {
  /** Mono samples of 16 bits, little-endian. */
  audio: Uint8Array<ArrayBuffer>;
  /** The loudness, from 0 to 1. */
  level: number;
  /** How many milliseconds ago the frame was complete. */
  lagMs: number;
  /** Where the frame starts in the recording. Set only if the phone's own recorder has captured it. */
  startMs?: number;
}

export type OnFrame = (frame: CapturedFrame) => unknown;

/** One of several ways to turn sound into frames. */
export interface CapturePath {
  /**
   * The audio node that receives the sound of the browser. Undefined if the phone's own recorder captures the sound.
   */
  readonly node?: AudioNode;
  /** Discards the unfinished frame, and begins a new one. */
  reset(): void;
  /** Delivers the remaining sound. Resolves to false if some of it is missing. */
  flush(): Promise<boolean>;
  /** Ends the delivery of frames. The audio context may be closed when this has finished. */
  detach(): void | Promise<void>;
}
