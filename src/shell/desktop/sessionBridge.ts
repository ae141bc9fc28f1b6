import { linkDesktopAuthentication } from './authenticationLink.ts';
import { linkDesktopQuitGuard } from './quitGuardLink.ts';
import { linkFloatingTranscriptFeed } from './transcriptFeed.ts';
import { linkDesktopTray } from './trayLink.ts';

/** What the bridge needs of the router. */
export interface DesktopNavigation {
  navigate(path: string): void;
  /** Calls back at once with the current application path, and again after every change. */
  subscribeRoute(callback: (path: string) => void): () => void;
}

/** Links the desktop shell with the session, the recorder and the floating transcript. Returns the unsubscribe. */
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
