import { createListeners } from '#base/listeners.ts';
import type { TranscriptWindowAdapter } from './adapters.ts';
import { subscribeHostListener, tellDesktop } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost } from './host.ts';
import { appDeactivatedSubscriber } from './lifecycle.ts';
import { onePerSource } from './onePerSource.ts';
import { getDesktopSystemShell, getDesktopWindows, showMainWindow } from './systemShell.ts';
import { parseTranscriptWindowMessage, type TranscriptWindowAction } from './transcriptActions.ts';
import type { TranscriptFrame } from './transcriptFrame.ts';

type Windows = DesktopPlugins['Windows'];

const id = 'transcript';
const defaultSize = { width: 760, height: 520 };
const collapsedSize = { width: 360, height: 76 };
const expandedLimits = { minWidth: 320, minHeight: 280, resizable: true };
const collapsedLimits = { minWidth: 360, minHeight: 76, resizable: false };

/** Returns the new left or upper edge of a window that changes its size while its lower right corner stays in place. */
const beginOf = (begin: number, length: number, newLength: number): number => {
  const moved = begin + length - newLength;
  // A negative position is on another screen, so leave it as it is.
  return begin < 0 ? moved : Math.max(moved, 0);
};

const tell = (operation: string, call: () => unknown) =>
  tellDesktop(`floating transcript ${operation}`, call);

const createTranscriptWindow = onePerSource((windows: Windows): TranscriptWindowAdapter => {
  let frame: TranscriptFrame | undefined;
  let opened = false;
  let ready = false;
  let collapsed = false;
  /** Set when the user has closed the window. During the same recording, only the user can open it again. */
  let dismissed = false;
  let sizeToRestore = defaultSize;
  const visibility = createListeners<[visible: boolean]>();
  const actions = createListeners<[action: TranscriptWindowAction]>();

  const findWindow = async () => (await windows.list()).windows.find((window) => window.id === id);
  const isVisible = () =>
    findWindow().then(
      (window) => window?.visible ?? false,
      () => false,
    );
  const closeWindow = () => {
    opened = false;
    return tell('close', () => windows.close({ id }));
  };
  /** Close a window that a crashed main page has left open. It would show the recording as still running. */
  const cleared = tell('close', async () => (await findWindow()) && windows.close({ id }));

  /** Sends the latest frame to the window, or closes the window if the recording has ended. */
  function send(): void {
    if (!ready) return;
    const message = { type: 'transcript-frame', frame };
    if (!frame) void closeWindow();
    else if (opened) void tell('post', () => windows.post({ to: id, message }));
  }

  /** Changes the size, while the lower right corner stays in place. */
  async function resize(collapse: boolean): Promise<void> {
    if (!opened || collapsed === collapse) return;
    collapsed = collapse;
    const bounds = (await findWindow())?.bounds;
    if (!bounds) return;
    if (collapse) sizeToRestore = { width: bounds.width, height: bounds.height };
    const { width, height } = collapse ? collapsedSize : sizeToRestore;
    await windows.setBounds({
      id,
      bounds: {
        x: beginOf(bounds.x, bounds.width, width),
        y: beginOf(bounds.y, bounds.height, height),
        width,
        height,
      },
      ...(collapse ? collapsedLimits : expandedLimits),
    });
  }

  async function act(action: TranscriptWindowAction): Promise<void> {
    if (action === 'collapse' || action === 'expand')
      return tell(action, () => resize(action === 'collapse'));
    if (action === 'dismiss') {
      dismissed = true;
      return closeWindow();
    }
    const shell = getDesktopSystemShell();
    if (action === 'done' && shell) await showMainWindow(shell);
    actions.tell(action);
  }

  subscribeHostListener(windows, 'message', ({ from, message }) => {
    const parsed = from === id ? parseTranscriptWindowMessage(message) : undefined;
    if (parsed?.type === 'transcript-action') void act(parsed.action);
    if (parsed?.type !== 'transcript-ready') return;
    ready = true;
    send();
  });
  subscribeHostListener(windows, 'closed', (window) => {
    if (window.id !== id) return;
    // `closeWindow` clears `opened` first. If `opened` is still set, the user has closed the window.
    if (opened) dismissed = true;
    opened = ready = collapsed = false;
    visibility.tell(false);
  });
  subscribeHostListener(windows, 'visibility', (window) => {
    if (window.id === id && typeof window.visible === 'boolean') visibility.tell(window.visible);
  });

  return {
    async open(next, { userInitiated = false } = {}) {
      frame = next;
      if (userInitiated) dismissed = false;
      if (dismissed) return false;
      await cleared;
      if (opened && (await isVisible())) {
        // Send only a frame, so that the window stays where the user has moved it.
        send();
        return true;
      }
      const isNew = !opened;
      const size = collapsed ? collapsedSize : sizeToRestore;
      let succeeded = false;
      await tell('open', async () => {
        await windows.open({
          id,
          route: '/float/transcript',
          kind: 'floating',
          alwaysOnTop: true,
          bounds: { ...size, anchor: 'bottom-right' },
        });
        opened = succeeded = true;
        if (isNew) await windows.setBounds({ id, ...expandedLimits });
      });
      send();
      return succeeded;
    },
    update(next) {
      frame = next;
      send();
    },
    close() {
      frame = undefined;
      dismissed = false;
      sizeToRestore = defaultSize;
      if (opened) void closeWindow();
    },
    getVisible: isVisible,
    onVisibilityChange: visibility.add,
    onAction: actions.add,
    onAppDeactivated: (callback) => appDeactivatedSubscriber()?.(callback) ?? (() => undefined),
  };
});

/** Returns the adapter for the floating transcript, a small window above other applications. */
export function getTranscriptWindowAdapter(): TranscriptWindowAdapter | undefined {
  const windows = getDesktopWindows();
  return windows ? createTranscriptWindow(windows) : getOlderDesktopHost()?.transcriptWindow;
}
