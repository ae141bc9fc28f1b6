import { createContext, type RefObject, useContext, useLayoutEffect } from 'react';

/** Mutes and pauses all pictures and sounds of a live view together. */
export interface ConferencePlaybackControl {
  muted: boolean;
  paused: boolean;
  /** Adds a media element to this control. Returns a function that removes the element. */
  register: (element: HTMLMediaElement) => () => void;
  play: (element: HTMLMediaElement) => void;
}

export const LivePlaybackContext = createContext<ConferencePlaybackControl | undefined>(undefined);

/**
 * Registers a media element with the control of its live view. Returns the control, or undefined outside a live view.
 */
export function useConferencePlaybackControl(
  element: RefObject<HTMLMediaElement | null>,
): ConferencePlaybackControl | undefined {
  const control = useContext(LivePlaybackContext);
  const register = control?.register;
  useLayoutEffect(
    () => (element.current ? register?.(element.current) : undefined),
    [element, register],
  );
  return control;
}
