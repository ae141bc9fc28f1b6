import { type ReactNode, useState } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { SheetPlacement } from './sheetMotion.ts';

export type SheetMaterial = 'regular' | 'soft' | 'glass';

export interface FloatingSheetProps {
  open: boolean;
  onClose: () => void;
  title?: ReactNode;
  headerActions?: ReactNode;
  /** Names a window without a title. */
  ariaLabel?: string;
  placement?: SheetPlacement;
  material?: SheetMaterial;
  width?: number | string;
  height?: number | string;
  closeOnBackdrop?: boolean;
  /** A cancelled event leaves the focus to the caller. */
  onOpenAutoFocus?: (event: Event) => void;
  onCloseAutoFocus?: (event: Event) => void;
  className?: string;
  children?: ReactNode;
}

const SheetWindow = lazyPart('window', async () => (await import('./SheetWindow.tsx')).SheetWindow);

/**
 * The application's window: a card over a dimmed page, centred or docked to an edge.
 * An element marked `data-autofocus` has the focus first, else the window itself.
 */
export function FloatingSheet(props: FloatingSheetProps) {
  const [wanted, setWanted] = useState(props.open);
  if (props.open && !wanted) setWanted(true);
  return wanted && <SheetWindow {...props} />;
}

export const preloadWindows = SheetWindow.preload;
