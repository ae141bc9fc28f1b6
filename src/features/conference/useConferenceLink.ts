import { useCallback } from 'react';
import { useLocation } from 'react-router';
import { isInAppNavigationState } from './conferenceFrame.ts';

export interface ConferenceLink {
  to: string;
  state?: { inApp: true };
}

/**
 * Returns a function that creates links between conference pages. Users who came from inside the application keep its
 * frame.
 */
export function useConferenceLink(): (to: string) => ConferenceLink {
  const inApp = isInAppNavigationState(useLocation().state);
  return useCallback((to) => (inApp ? { to, state: { inApp } } : { to }), [inApp]);
}
