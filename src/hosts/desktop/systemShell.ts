import { textGroup } from '#i18n/texts.ts';
import { tellDesktop } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getDesktopHost, getDesktopPlugin } from './host.ts';

type SystemShell = DesktopPlugins['SystemShell'];

/** The state that the tray, the menus and the quit dialog show. */
export const desktopShellState = {
  authenticated: false,
  recording: false,
  /** Undefined at first: the shell may still have the guard of a page that was reloaded while it recorded. */
  quitGuard: undefined as boolean | undefined,
  language: 'zh',
};

/** Returns the plugin for tray, menus and quitting. Only the main window may use it. */
export const getDesktopSystemShell = (): SystemShell | undefined =>
  getDesktopHost()?.windowId === 'main'
    ? getDesktopPlugin('SystemShell', ['setMenuLabels'])
    : undefined;

export const isDesktopMainWindow = (): boolean => getDesktopSystemShell() !== undefined;

export const getDesktopWindows = (): DesktopPlugins['Windows'] | undefined =>
  isDesktopMainWindow() ? getDesktopPlugin('Windows', ['focus']) : undefined;

export const showMainWindow = (shell: SystemShell): Promise<void> =>
  tellDesktop('mainWindow', () => shell.mainWindow({ action: 'show' }));

export function applyTrayMenu(shell: SystemShell): void {
  const { authenticated, recording } = desktopShellState;
  const tray = textGroup('desktopShell.tray');
  const recordingItem = recording
    ? { id: 'finish-recording', label: tray.finishRecording }
    : { id: 'start-recording', label: tray.startRecording };
  const items = [
    { role: 'show', label: tray.open } as const,
    recordingItem,
    { role: 'separator' } as const,
    { role: 'quit', label: tray.quit } as const,
  ];
  void tellDesktop('setTray', () =>
    shell.setTray(
      authenticated ? { visible: true, tooltip: tray.tooltip, items } : { visible: false },
    ),
  );
}

/**
 * Sets what happens when the user closes the window: macOS minimizes the window, other systems hide it while a user is
 * signed in.
 */
export function applyHideBehavior(shell: SystemShell): void {
  const behavior =
    getDesktopHost()?.os === 'darwin'
      ? ({ intercept: true, action: 'minimize' } as const)
      : ({ intercept: desktopShellState.authenticated, action: 'hide' } as const);
  void tellDesktop('setHideBehavior', () => shell.setHideBehavior(behavior));
}

export const applyMenuLabels = (shell: SystemShell): void =>
  void tellDesktop('setMenuLabels', () =>
    shell.setMenuLabels({ labels: textGroup('desktopShell.menu') }),
  );

export function applyQuitGuard(shell: SystemShell): void {
  const quit = textGroup('desktopShell.quit');
  const guard = desktopShellState.quitGuard
    ? {
        reason: quit.title,
        detail: quit.detail,
        cancelLabel: quit.cancel,
        confirmLabel: quit.confirm,
        waitMs: 8000,
        timeout: {
          message: quit.saveFailed,
          detail: quit.forceDetail,
          cancelLabel: quit.cancel,
          confirmLabel: quit.forceConfirm,
        },
      }
    : { reason: null };
  void tellDesktop('preventQuit', () => shell.preventQuit(guard));
}
