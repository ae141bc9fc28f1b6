import { PendingDialog } from '#ui/dialogQueue/PendingDialog.tsx';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { SheetModalProps } from './SheetModal.tsx';

const SheetWindow = lazyPart(
  'window',
  async () => (await import('./SheetModal.tsx')).SheetModal,
  PendingDialog,
);

/**
 * A dialog: a card above the dimmed page, in the centre or at an edge. The focus goes to the element with
 * `data-autofocus`, or else to the dialog itself. The code is loaded when the dialog first opens.
 */
export function FloatingSheet(props: SheetModalProps) {
  return useWasTrue(props.open) && <SheetWindow {...props} />;
}

export const preloadWindows = SheetWindow.preload;
