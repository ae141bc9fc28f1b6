/*
 * Shows, collapses, expands and closes the assistant's window in a desktop shell. With the shell's
 * window plugin, the adapter remembers the size from before a collapse and applies it when the
 * window is shown again. In an older shell, the calls go to the object that the shell itself
 * provides.
 */
import { abortableDelay } from '#base/abortable.ts';
import type { AssistantWindowAdapter } from './adapters.ts';
import { subscribeHostListener } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost, type OlderDesktopHost } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import { getDesktopWindows } from './systemShell.ts';

type Windows = DesktopPlugins['Windows'];

const id = 'vorlane-assistant';
const expanded = { minWidth: 320, minHeight: 400, resizable: true };
const collapsed = {
  bounds: { width: 360, height: 56 },
  minWidth: 280,
  minHeight: 56,
  resizable: false,
};

/** Gives the window the focus. A window that has just opened may refuse it, so the call is repeated once. */
async function focusWindow(windows: Windows): Promise<void> {
  try {
    await windows.focus({ id });
  } catch {
    await abortableDelay(50);
    // If this fails too, the error reaches `control`, which logs it and returns false.
    await windows.focus({ id });
  }
}

const createAssistantWindow = onePerSource((windows: Windows): AssistantWindowAdapter => {
  // Set from the first collapse until the window is shown or closed.
  let sizeToRestore: { width: number; height: number } | undefined;

  const actions = {
    async close() {
      sizeToRestore = undefined;
      await windows.close({ id });
      return true;
    },
    async collapse() {
      const open = (await windows.list()).windows.find((window) => window.id === id);
      if (!open) return false;
      // Keeps the first size: a second collapse would otherwise store the collapsed 360 by 56.
      sizeToRestore ??= { width: open.bounds.width, height: open.bounds.height };
      await windows.setBounds({ id, ...collapsed });
      return true;
    },
    async show() {
      await focusWindow(windows);
      // Without a remembered size, only the limits change and no bounds are sent. The size is
      // forgotten after this call succeeds, so a failed attempt can be repeated.
      await windows.setBounds({ id, ...expanded, ...(sizeToRestore && { bounds: sizeToRestore }) });
      sizeToRestore = undefined;
      return true;
    },
  };

  return {
    features: 'popup,width=440,height=680,minWidth=320,minHeight=400,frame=no',
    async control(action) {
      try {
        // The `await` matters: without it, a rejection would bypass the `catch` below.
        return await actions[action === 'expand' ? 'show' : action]();
      } catch (failure) {
        console.error(`[desktop] assistant window ${action} failed`, failure);
        return false;
      }
    },
    onClosed: (callback) =>
      subscribeHostListener(windows, 'closed', (closed) => {
        if (closed.id !== id) return;
        // The window can also close without `control`. A later window must not inherit the old
        // size.
        sizeToRestore = undefined;
        callback();
      }),
  };
});

const adaptOlderWindow = onePerSource(
  (older: NonNullable<OlderDesktopHost['assistantWindow']>): AssistantWindowAdapter => ({
    features: 'popup,width=440,height=680',
    control: (action) => older.control(action),
    onClosed: (callback) => older.onClosed(callback),
  }),
);

/** Returns the adapter for the assistant's own window, or undefined without a desktop shell. */
export function getAssistantWindowAdapter(): AssistantWindowAdapter | undefined {
  const windows = getDesktopWindows();
  if (windows) return createAssistantWindow(windows);
  const older = getOlderDesktopHost()?.assistantWindow;
  return older && adaptOlderWindow(older);
}
