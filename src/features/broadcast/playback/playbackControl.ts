import { createContext, type RefObject, useContext, useLayoutEffect } from 'react';

/** One mute and one pause for all pictures and sounds of a live view. */
export interface ConferencePlaybackControl {
  muted: boolean;
  paused: boolean;
  /** Takes an element under the control. Gives the end. */
  register: (element: HTMLMediaElement) => () => void;
  play: (element: HTMLMediaElement) => void;
}

export const LivePlaybackContext = createContext<ConferencePlaybackControl | undefined>(undefined);

/** The control above a media element, if there is one; the element belongs to it from before it is first seen. */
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
