/** This page's control of one recording. Once lost or given up, it never comes back. */
export interface RecordingControlOwnership {
  /** Fires when the control is lost or given up. */
  signal: AbortSignal;
  isOwned(): boolean;
  release(): void;
}
