import type { DesktopNavigation } from './sessionBridge.ts';

/** Called at start-up in the desktop shell's main window, before the session starts. */
export async function startDesktopSessionBridge(navigation: DesktopNavigation): Promise<void> {
  const { installDesktopSessionBridge } = await import('./sessionBridge.ts');
  installDesktopSessionBridge(navigation);
}
