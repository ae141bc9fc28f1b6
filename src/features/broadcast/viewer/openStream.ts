export interface StreamOptions {
  url: string;
  /** Aborted when the stream has to be closed. */
  signal: AbortSignal;
  onFailure: () => void;
}

/** Starts to load a live stream into a video. Returns false if the browser can't play the stream. */
export type OpenStream = (video: HTMLVideoElement, options: StreamOptions) => Promise<boolean>;
