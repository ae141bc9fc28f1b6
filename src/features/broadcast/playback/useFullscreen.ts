/*
 * Keeps one flag for two kinds of fullscreen: the browser's own, reported by `fullscreenchange`,
 * and a fallback in which the element fills the window and only this state knows about it.
 */
import { type RefObject, useEffect, useState } from 'react';

interface SystemPlayer extends HTMLVideoElement {
  /** Exists on iPhones, which can show only videos in fullscreen. */
  webkitEnterFullscreen?: () => void;
}

/** Shows an element in fullscreen. If the browser doesn't support that, the element fills the window. */
export function useFullscreen(
  element: RefObject<HTMLElement | null>,
): [isFullscreen: boolean, toggle: () => Promise<void>] {
  const [isFullscreen, setFullscreen] = useState(false);

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener(
      'fullscreenchange',
      () => setFullscreen(document.fullscreenElement === element.current),
      { signal },
    );
    document.addEventListener(
      'keydown',
      ({ key }) => {
        // In real fullscreen the browser handles Escape and `fullscreenchange` follows. The
        // fallback has no such event, so the key must reset the flag here.
        if (key === 'Escape' && !document.fullscreenElement) setFullscreen(false);
      },
      { signal },
    );
    return () => listening.abort();
  }, [element]);

  async function toggle(): Promise<void> {
    const container = element.current;
    const video: SystemPlayer | null | undefined = container?.querySelector('video');
    try {
      if (document.fullscreenElement === container) await document.exitFullscreen();
      else if (isFullscreen) setFullscreen(false);
      else if (container?.requestFullscreen) await container.requestFullscreen();
      else if (video?.webkitEnterFullscreen) video.webkitEnterFullscreen();
      else setFullscreen(true);
    } catch {
      // A refused request turns false into true, so the element fills the window instead.
      setFullscreen(!isFullscreen);
    }
  }
  return [isFullscreen, toggle];
}
