import { useState } from 'react';
import { PendingDialog } from '#ui/opening/ComingWindow.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { SheetWindowProps } from './SheetWindow.tsx';

const SheetWindow = lazyPart(
  'window',
  async () => (await import('./SheetWindow.tsx')).SheetModal,
  PendingDialog,
);

/**
 * The application's window: a card over a dimmed page, centred or docked to an edge.
 * An element marked `data-autofocus` has the focus first, else the window itself.
 */
export function FloatingSheet(props: SheetWindowProps) {
  const [wanted, setWanted] = useState(props.open);
  if (props.open && !wanted) setWanted(true);
  return wanted && <SheetWindow {...props} />;
}

export const preloadWindows = SheetWindow.preload;
