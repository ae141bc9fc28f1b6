/*
 * Measures the room that chat and panel share, and combines it with the width the user chose,
 * which is stored between visits.
 */
import { useLayoutEffect, useState } from 'react';
import { persistedWidth } from '#ui/geometry/persistedWidth.ts';
import { panelWidths } from './panelWidth.ts';

const storedWidth = persistedWidth('vorlane.ui2.chat_artifact_width');

/** Returns whether the panel fits beside the chat, and its width. `element` is the chat. */
export function useArtifactPanelLayout(element: HTMLElement | null, enabled: boolean) {
  // Until the first measurement, 0 means no split and the smallest width, 360.
  const [available, setAvailable] = useState(0);
  const [requestedWidth, setRequestedWidth] = useState(storedWidth.read);

  useLayoutEffect(() => {
    const container = enabled && element?.parentElement;
    if (!container) return undefined;
    const measure = () => setAvailable(container.clientWidth);
    // Measuring inside the layout effect sets the real width before the browser paints.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(container);
    return () => observer.disconnect();
  }, [element, enabled]);

  // The requested width is kept unclamped, so a wide choice returns once there is room again.
  return {
    ...panelWidths(available, requestedWidth),
    resize(width: number) {
      setRequestedWidth(width);
      storedWidth.write(width);
    },
    resetWidth() {
      setRequestedWidth(undefined);
      storedWidth.write();
    },
  };
}
