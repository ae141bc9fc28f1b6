/** The width of the recording home from which the chat stands beside it, in pixels. */
export const HOME_SPLIT_MIN_WIDTH = 1040;

interface LiveSession {
  recording: boolean;
  stopping: boolean;
  mobile: boolean;
  minimized: boolean;
}

/** Whether the live view of the running recording covers the recording home. */
export const isLiveSessionVisible = (live: LiveSession): boolean =>
  (live.recording || live.stopping) && !(live.mobile && live.minimized);
