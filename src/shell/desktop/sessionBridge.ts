import { linkDesktopAuthentication } from './authenticationLink.ts';
import { linkDesktopQuitGuard } from './quitGuardLink.ts';
import { linkFloatingTranscriptFeed } from './transcriptFeed.ts';
import { linkDesktopTray } from './trayLink.ts';

/** The functions of the router that the bridge needs. */
export interface DesktopNavigation {
  navigate(path: string): void;
  /** Calls back at once with the current path, and again after every navigation. */
  subscribeRoute(callback: (path: string) => void): () => void;
}

/**
 * Connects the desktop shell with the session, the recorder and the floating transcript. Returns a function that
 * disconnects them.
 */
export function installDesktopSessionBridge({
  navigate,
  subscribeRoute,
}: DesktopNavigation): () => void {
  const stops = [
    linkDesktopAuthentication(),
    linkDesktopTray(navigate),
    linkDesktopQuitGuard(),
    linkFloatingTranscriptFeed(subscribeRoute),
  ];
  return () => stops.forEach((stop) => stop());
}
