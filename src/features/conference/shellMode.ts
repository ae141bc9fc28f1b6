/** Whether the user came from a page inside the application's frame. */
export const isInAppNavigationState = (state: unknown): boolean =>
  (state as { inApp?: unknown } | null)?.inApp === true;

/** Whether the application's frame surrounds a conference page (`app`) or the page shows its own header (`public`). */
export const conferenceShellMode = (state: unknown, signedIn: boolean): 'app' | 'public' =>
  signedIn && isInAppNavigationState(state) ? 'app' : 'public';
