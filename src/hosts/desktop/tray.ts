/*
 * Connects the tray menu to recording: state changes redraw the menu, and clicks on its items come
 * back as callbacks. The recording flag lives in the shared `desktopShellState`, from which
 * `applyTrayMenu` chooses between the start and finish items.
 */
import type { TrayAdapter } from './adapters.ts';
import { subscribeHostListener } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import {
  applyTrayMenu,
  desktopShellState,
  getDesktopSystemShell,
  showMainWindow,
} from './systemShell.ts';

const createTrayAdapter = onePerSource((shell: DesktopPlugins['SystemShell']): TrayAdapter => {
  const onItem = (item: string, callback: () => void) =>
    subscribeHostListener(shell, 'trayItem', ({ id }) => {
      // Each subscription hears clicks on all items, hence the id check. The callback waits until
      // the request to show the main window has completed.
      if (id === item) void showMainWindow(shell).then(callback);
    });
  return {
    updateRecordingState({ active }) {
      if (desktopShellState.recording === active) return;
      desktopShellState.recording = active;
      applyTrayMenu(shell);
    },
    onStartRecording: (callback) => onItem('start-recording', callback),
    onFinishRecording: (callback) => onItem('finish-recording', callback),
  };
});

export function getTrayAdapter(): TrayAdapter | undefined {
  const shell = getDesktopSystemShell();
  return shell ? createTrayAdapter(shell) : getOlderDesktopHost()?.tray;
}
