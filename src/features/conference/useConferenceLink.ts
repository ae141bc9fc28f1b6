import { useCallback } from 'react';
import { useLocation } from 'react-router';
import { isInAppNavigationState } from './shellMode.ts';

export interface ConferenceLink {
  to: string;
  state?: { inApp: true };
}

/** Makes links between conference pages that keep the application frame around whoever came from within it. */
export function useConferenceLink(): (to: string) => ConferenceLink {
  const inApp = isInAppNavigationState(useLocation().state);
  return useCallback((to) => (inApp ? { to, state: { inApp } } : { to }), [inApp]);
}
