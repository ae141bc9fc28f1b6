import { createContext, type RefObject, useContext, useLayoutEffect } from 'react';

/** Mutes and pauses all pictures and sounds of a live view together. */
export interface ConferencePlaybackControl {
  muted: boolean;
  paused: boolean;
  /** Lets the control mute and pause an element. Returns a function that ends this. */
  register: (element: HTMLMediaElement) => () => void;
  play: (element: HTMLMediaElement) => void;
}

export const LivePlaybackContext = createContext<ConferencePlaybackControl | undefined>(undefined);

/**
 * Returns the control of the live view around a media element, or undefined if there is none. The element is registered
 * before it is painted.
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
