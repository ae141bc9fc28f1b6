import { useState } from 'react';
import { PendingDialog } from '#ui/dialogQueue/PendingDialog.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { SheetModalProps } from './SheetModal.tsx';

const SheetWindow = lazyPart(
  'window',
  async () => (await import('./SheetModal.tsx')).SheetModal,
  PendingDialog,
);

/**
 * The application's window: a card over a dimmed page, centred or docked to an edge.
 * An element marked `data-autofocus` has the focus first, else the window itself.
 */
export function FloatingSheet(props: SheetModalProps) {
  const [wanted, setWanted] = useState(props.open);
  if (props.open && !wanted) setWanted(true);
  return wanted && <SheetWindow {...props} />;
}

export const preloadWindows = SheetWindow.preload;
