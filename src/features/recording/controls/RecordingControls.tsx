/*
 * Declares the props for pausing and stopping a recording; the component ignores them and renders
 * nothing.
 */
import '#base/unbuilt.ts';

export interface RecordingControlsProps {
  paused: boolean;
  resuming: boolean;
  showPause: boolean;
  pauseDisabled: boolean;
  stopDisabled: boolean;
  onTogglePause: () => void;
  onStop: () => void;
  compact?: boolean;
}

/** Pauses and ends the running recording. */
export const RecordingControls = (_props: RecordingControlsProps): null => null;
