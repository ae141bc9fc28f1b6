/** Every link of the application frame to a conference page sets this mark. */
export const isInAppNavigationState = (state: unknown): boolean =>
  (state as { inApp?: unknown } | null)?.inApp === true;

/** Whether the application frame surrounds a conference page, or the page draws its own. */
export const conferenceShellMode = (state: unknown, signedIn: boolean): 'app' | 'public' =>
  signedIn && isInAppNavigationState(state) ? 'app' : 'public';
