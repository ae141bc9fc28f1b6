import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getAssistantWindowAdapter } from '#hosts/desktop/assistantWindow.ts';
import { useTranslation } from '#i18n/texts.ts';
import { showTooltips } from '#ui/base/tooltips.ts';
import { refuseSecondPresses } from '#ui/environment/secondPress.ts';
import { useToast } from '#ui/toast/useToast.ts';

const styles = 'style, link[rel="stylesheet"]';

/** Copies the styles of this page into an empty window, and keeps them up to date until `dispose` is called. */
function mountAssistantWindow(window: Window, title: string) {
  const { document: page } = window;
  page.title = title;
  const base = page.createElement('base');
  base.href = document.baseURI;
  page.head.append(base);
  const host = page.body.appendChild(page.createElement('div'));

  function copyStyles(): void {
    page.head.querySelectorAll(styles).forEach((style) => style.remove());
    for (const style of document.querySelectorAll(styles))
      page.head.append(page.importNode(style, true));
    const root = page.documentElement;
    for (const name of root.getAttributeNames()) root.removeAttribute(name);
    for (const { name, value } of document.documentElement.attributes)
      root.setAttribute(name, value);
    page.body.className = 'vl-assistant-window';
  }

  copyStyles();
  showTooltips(page);
  refuseSecondPresses(page);
  const observer = new MutationObserver(copyStyles);
  observer.observe(document.head, { childList: true, subtree: true, characterData: true });
  observer.observe(document.documentElement, { attributes: true });
  return { host, dispose: () => observer.disconnect() };
}

type Mounted = ReturnType<typeof mountAssistantWindow> & { window: Window };

interface WindowListeners {
  onClosedByUser: () => void;
  /** Called if the desktop application doesn't show a window that was opened. */
  onRefused: () => void;
}

/** Manages the separate window in which the desktop application can show the assistant. */
export function useAssistantWindow({ onClosedByUser, onRefused }: WindowListeners) {
  const { t } = useTranslation();
  const show = useToast();
  const [adapter] = useState(getAssistantWindowAdapter);
  const [host, setHost] = useState<HTMLElement>();
  const mounted = useRef<Mounted>(undefined);

  const fail = () => void show(t('assistant.windowFailed'), 'error');

  function close(): void {
    mounted.current?.dispose();
    mounted.current?.window.close();
    mounted.current = undefined;
    setHost(undefined);
  }

  const closedByUser = useEffectEvent(() => {
    close();
    onClosedByUser();
  });
  useEffect(() => adapter?.onClosed(() => closedByUser()), [adapter]);
  const leave = useEffectEvent(close);
  useEffect(() => {
    // A reload unmounts no component. Without this page, no button in the window would work.
    const closeWithPage = () => leave();
    window.addEventListener('pagehide', closeWithPage);
    return () => {
      window.removeEventListener('pagehide', closeWithPage);
      leave();
    };
  }, []);

  /** Opens the window for the assistant. Returns false if the window can't be opened. */
  function open(): boolean {
    if (!adapter) return false;
    if (!mounted.current || mounted.current.window.closed) {
      const opened = window.open('about:blank', 'vorlane-assistant', adapter.features);
      if (!opened) {
        fail();
        return false;
      }
      mounted.current = { ...mountAssistantWindow(opened, t('assistant.title')), window: opened };
      setHost(mounted.current.host);
    }
    const shown = mounted.current;
    void adapter.control('show').then((isShown) => {
      if (isShown || mounted.current !== shown) return;
      close();
      onRefused();
      fail();
    });
    return true;
  }

  /** Sends a command for the window to the desktop application, and shows an error if the command fails. */
  async function control(action: 'close' | 'collapse' | 'expand'): Promise<boolean> {
    const isDone = (await adapter?.control(action)) ?? false;
    if (!isDone) fail();
    return isDone;
  }

  return { exists: adapter !== undefined, host, open, close, control };
}
