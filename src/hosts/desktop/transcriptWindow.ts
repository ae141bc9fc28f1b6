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
import {
  collapsedLimits,
  collapsedSize,
  defaultSize,
  expandedLimits,
  resizedBounds,
} from './transcriptWindowBounds.ts';

type Windows = DesktopPlugins['Windows'];

const id = 'transcript';

const tell = (operation: string, call: () => unknown) =>
  tellDesktop(`floating transcript ${operation}`, call);

const createTranscriptWindow = onePerSource((windows: Windows): TranscriptWindowAdapter => {
  let frame: TranscriptFrame | undefined;
  let isOpen = false;
  /** Whether the page in the window can receive frames. */
  let isPageReady = false;
  let isCollapsed = false;
  /** Set when the user has closed the window. During the same recording, only the user can open it again. */
  let isDismissed = false;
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
    isOpen = false;
    return tell('close', () => windows.close({ id }));
  };
  /** Close a window that a crashed main page has left open. It would show the recording as still running. */
  const cleared = tell('close', async () => (await findWindow()) && windows.close({ id }));

  /** Sends the latest frame to the window, or closes the window if the recording has ended. */
  function send(): void {
    if (!isPageReady) return;
    const message = { type: 'transcript-frame', frame };
    if (!frame) void closeWindow();
    else if (isOpen) void tell('post', () => windows.post({ to: id, message }));
  }

  /** Makes the window small, or restores its size. Its lower right corner stays in place. */
  async function setCollapsed(collapse: boolean): Promise<void> {
    if (!isOpen || isCollapsed === collapse) return;
    isCollapsed = collapse;
    const bounds = (await findWindow())?.bounds;
    if (!bounds) return;
    if (collapse) sizeToRestore = { width: bounds.width, height: bounds.height };
    await windows.setBounds({
      id,
      bounds: resizedBounds(bounds, collapse ? collapsedSize : sizeToRestore),
      ...(collapse ? collapsedLimits : expandedLimits),
    });
  }

  async function act(action: TranscriptWindowAction): Promise<void> {
    if (action === 'collapse' || action === 'expand')
      return tell(action, () => setCollapsed(action === 'collapse'));
    if (action === 'dismiss') {
      isDismissed = true;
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
    isPageReady = true;
    send();
  });
  subscribeHostListener(windows, 'closed', (window) => {
    if (window.id !== id) return;
    // `closeWindow` clears `isOpen` first. If `isOpen` is still set, the user has closed the window.
    if (isOpen) isDismissed = true;
    isOpen = isPageReady = isCollapsed = false;
    visibility.tell(false);
  });
  subscribeHostListener(windows, 'visibility', (window) => {
    if (window.id === id && typeof window.visible === 'boolean') visibility.tell(window.visible);
  });

  return {
    async open(next, { userInitiated = false } = {}) {
      frame = next;
      if (userInitiated) isDismissed = false;
      if (isDismissed) return false;
      await cleared;
      if (isOpen && (await isVisible())) {
        // Send only a frame, so that the window stays where the user has moved it.
        send();
        return true;
      }
      const isNew = !isOpen;
      const size = isCollapsed ? collapsedSize : sizeToRestore;
      let succeeded = false;
      await tell('open', async () => {
        await windows.open({
          id,
          route: '/float/transcript',
          kind: 'floating',
          alwaysOnTop: true,
          bounds: { ...size, anchor: 'bottom-right' },
        });
        isOpen = succeeded = true;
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
      isDismissed = false;
      sizeToRestore = defaultSize;
      if (isOpen) void closeWindow();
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
