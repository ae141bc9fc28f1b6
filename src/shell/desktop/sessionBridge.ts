import '#unbuilt.ts';

/** What the bridge needs of the router. */
export interface DesktopNavigation {
  navigate(path: string): void;
  /** Calls back at once with the current application path, and again after every change. */
  subscribeRoute(callback: (path: string) => void): () => void;
}

/** Links the desktop shell with the session, the recorder and the floating transcript. Gives the removal. */
export const installDesktopSessionBridge =
  (_navigation: DesktopNavigation): (() => void) =>
  () =>
    undefined;
