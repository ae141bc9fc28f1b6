/*
 * Carries the client's language over to the shell's own texts. The language goes into the shared
 * `desktopShellState` before the apply functions run, because they receive nothing but the shell.
 */
import type { LocaleAdapter } from './adapters.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import {
  applyHideBehavior,
  applyMenuLabels,
  applyQuitGuard,
  applyTrayMenu,
  desktopShellState,
  getDesktopSystemShell,
} from './systemShell.ts';

const createLocaleAdapter = onePerSource((shell: DesktopPlugins['SystemShell']): LocaleAdapter => ({
  setLanguage(language) {
    // Has to be compared before the assignment, or no change would ever be seen and the tray and
    // quit guard would keep their old texts.
    const changed = desktopShellState.language !== language;
    desktopShellState.language = language;
    applyMenuLabels(shell);
    applyHideBehavior(shell);
    if (changed) applyTrayMenu(shell);
    if (changed && desktopShellState.quitGuard) applyQuitGuard(shell);
    getOlderDesktopHost()?.locale?.setLanguage(language);
  },
}));

export function getLocaleAdapter(): LocaleAdapter | undefined {
  const shell = getDesktopSystemShell();
  return shell ? createLocaleAdapter(shell) : getOlderDesktopHost()?.locale;
}
