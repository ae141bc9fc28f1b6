import { isRecord } from '../isRecord.ts';

/** What the desktop shell puts on the page, in each of its windows, before the client starts. */
export interface DesktopHost {
  platform: 'desktop';
  /** "main" for the main window, "transcript" for the floating transcript. */
  windowId: string;
  os: 'darwin' | 'win32' | 'linux';
  info?: { osVersion: string; arch: string; appVersion: string; publicOrigin: string };
  plugins?: Record<string, unknown>;
}

/** The global of older desktop shells. */
export interface OlderDesktopHost {
  desktopRuntime?: boolean;
  platform: string;
  osVersion: string;
  architecture: string;
  appVersion: string;
  publicSiteOrigin: string;
}

const globals = globalThis as { appshell?: unknown; vorlaneDesktop?: unknown };

export function getDesktopHost(): DesktopHost | undefined {
  const shell = globals.appshell;
  return isRecord(shell) && shell.platform === 'desktop'
    ? (shell as unknown as DesktopHost)
    : undefined;
}

export function getOlderDesktopHost(): OlderDesktopHost | undefined {
  const host = globals.vorlaneDesktop;
  return isRecord(host) ? (host as unknown as OlderDesktopHost) : undefined;
}
