export interface StreamRun {
  url: string;
  /** Ends the run. */
  signal: AbortSignal;
  onFailure: () => void;
}

/** Begins to load a live stream into a video. Gives false where the browser cannot play it. */
export type OpenStream = (video: HTMLVideoElement, run: StreamRun) => Promise<boolean>;
