import {
  useEffectEvent,
  useLayoutEffect,
  useRef,
  type CSSProperties,
  type ReactNode,
  type SyntheticEvent,
} from 'react';
import { createPortal } from 'react-dom';

interface NativeDialogLayerProps {
  /** An element of the other browser window's document. */
  container: HTMLElement;
  className: string;
  panelClass: string;
  panelStyle: CSSProperties;
  titleId: string;
  closeOnBackdrop: boolean;
  onClose: () => void;
  onOpenAutoFocus: (event: Event) => void;
  onCloseAutoFocus: (event: Event) => void;
  onLayer: (layer: HTMLElement | null) => void;
  children: ReactNode;
}

/** Shows a window in another browser window of the application, where only the browser's own dialog keeps the focus inside. */
export function NativeDialogLayer({
  container,
  className,
  panelClass,
  panelStyle,
  titleId,
  closeOnBackdrop,
  onClose,
  onOpenAutoFocus,
  onCloseAutoFocus,
  onLayer,
  children,
}: NativeDialogLayerProps) {
  const panel = useRef<HTMLDivElement>(null);
  const opened = useEffectEvent(onOpenAutoFocus);
  const closed = useEffectEvent(onCloseAutoFocus);

  useLayoutEffect(() => {
    const element = panel.current!;
    const dialog = element.closest('dialog')!;
    const tell = (name: string, listener: (event: Event) => void) => {
      element.addEventListener(name, listener, { once: true });
      element.dispatchEvent(new Event(name, { cancelable: true }));
    };
    dialog.showModal();
    tell('openAutoFocus', (event) => opened(event));
    return () => {
      dialog.close();
      tell('closeAutoFocus', (event) => closed(event));
    };
  }, [container]);

  // Closing goes through the window's own movement.
  const cancel = (event: SyntheticEvent) => {
    event.preventDefault();
    onClose();
  };

  return createPortal(
    <dialog ref={onLayer} className={className} aria-labelledby={titleId} onCancel={cancel}>
      <div className="vl-mask" aria-hidden="true" onClick={closeOnBackdrop ? onClose : undefined} />
      <div ref={panel} tabIndex={-1} className={panelClass} style={panelStyle}>
        {children}
      </div>
    </dialog>,
    container,
  );
}
