/** Whether the user came from a page inside the application's frame. */
export const isInAppNavigationState = (state: unknown): boolean =>
  (state as { inApp?: unknown } | null)?.inApp === true;

/**
 * Whether the application's frame surrounds a conference page. For visitors, and after a link from outside, the page
 * shows its own header instead.
 */
export const isConferenceInFrame = (navigationState: unknown, signedIn: boolean): boolean =>
  signedIn && isInAppNavigationState(navigationState);
