import type { LifecycleAdapter } from './adapters.ts';
import { subscribeHostListener } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import {
  applyHideBehavior,
  applyQuitGuard,
  applyTrayMenu,
  desktopShellState,
  getDesktopSystemShell,
  getDesktopWindows,
  showMainWindow,
} from './systemShell.ts';

/**
 * Turns the quit guard on or off. While it is on, the shell asks before it quits, and waits until the recording is
 * saved.
 */
export function setDesktopQuitGuard(on: boolean): void {
  const shell = getDesktopSystemShell();
  if (!shell || desktopShellState.quitGuard === on) return;
  desktopShellState.quitGuard = on;
  applyQuitGuard(shell);
}

const createLifecycleAdapter = onePerSource(
  (shell: DesktopPlugins['SystemShell']): LifecycleAdapter => ({
    showWindow: () => void showMainWindow(shell),
    setAuthenticated(authenticated) {
      desktopShellState.authenticated = authenticated;
      applyTrayMenu(shell);
      applyHideBehavior(shell);
    },
    onPrepareQuit: (callback) => subscribeHostListener(shell, 'prepareQuit', () => callback()),
    recordingSafeToQuit: () => setDesktopQuitGuard(false),
  }),
);

export function getLifecycleAdapter(): LifecycleAdapter | undefined {
  const shell = getDesktopSystemShell();
  return shell ? createLifecycleAdapter(shell) : getOlderDesktopHost()?.lifecycle;
}

export function onMainWindowWillHide(callback: () => void): () => void {
  const shell = getDesktopSystemShell();
  return shell
    ? subscribeHostListener(shell, 'mainWindowWillHide', () => callback())
    : () => undefined;
}

/**
 * Returns a function that subscribes to the user's switch to another application. Undefined without a desktop shell.
 */
export function appDeactivatedSubscriber(): ((callback: () => void) => () => void) | undefined {
  const windows = getDesktopWindows();
  return (
    windows && ((callback) => subscribeHostListener(windows, 'appDeactivated', () => callback()))
  );
}
