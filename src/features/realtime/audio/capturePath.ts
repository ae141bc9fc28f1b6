/** A stretch of captured sound, before it is counted in. */
export interface CapturedFrame {
  /** Mono samples of 16 bits, little-endian. */
  audio: Uint8Array<ArrayBuffer>;
  /** From 0 to 1. */
  level: number;
  /** How long ago the frame was complete, in milliseconds. */
  lagMs: number;
  /** Where it starts in the recording, if whoever recorded it knows. */
  startMs?: number;
}

export type TakeFrame = (frame: CapturedFrame) => unknown;

/** One way in which sound becomes frames. */
export interface CapturePath {
  /** What the sound of the browser goes into. */
  readonly node?: AudioNode;
  /** How much sound, in milliseconds, has been cut into frames that are still to be delivered. */
  waitingMs?(): number;
  /** Drops the frame that is being filled, and starts anew. */
  reset(): void;
  /** Delivers what is left, and tells whether that worked. */
  flush(): Promise<boolean>;
  /** Delivers nothing any more. The context can be closed once that is settled. */
  detach(): void | Promise<void>;
}
