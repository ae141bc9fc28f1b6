import {
  useEffectEvent,
  useLayoutEffect,
  useRef,
  type ComponentPropsWithRef,
  type HTMLAttributes,
  type ReactNode,
  type SyntheticEvent,
} from 'react';
import { createPortal } from 'react-dom';
import { overrideStyles } from '#ui/motion/overrideStyles.ts';

interface NativeDialogLayerProps {
  /** An element in the browser window in which the dialog is shown. */
  container: HTMLElement;
  /** Attributes of the `dialog` element, which covers the whole window. */
  layer: ComponentPropsWithRef<'dialog'>;
  /** Attributes of the visible card. */
  panel: HTMLAttributes<HTMLDivElement>;
  closeOnBackdrop: boolean;
  onClose: () => void;
  onOpenAutoFocus: (event: Event) => void;
  onCloseAutoFocus: (event: Event) => void;
  children: ReactNode;
}

/**
 * Shows a dialog in another browser window of the application. There, only the browser's own `dialog` element can keep
 * the focus inside.
 */
export function NativeDialogLayer({
  container,
  layer,
  panel,
  closeOnBackdrop,
  onClose,
  onOpenAutoFocus,
  onCloseAutoFocus,
  children,
}: NativeDialogLayerProps) {
  const panelElement = useRef<HTMLDivElement>(null);
  const opened = useEffectEvent(onOpenAutoFocus);
  const closed = useEffectEvent(onCloseAutoFocus);

  useLayoutEffect(() => {
    const element = panelElement.current!;
    const dialog = element.closest('dialog')!;
    // The callbacks can call `preventDefault`, and find the panel in `currentTarget`. Only a dispatched event has both.
    const callWithEvent = (name: string, listener: (event: Event) => void) => {
      element.addEventListener(name, listener, { once: true });
      element.dispatchEvent(new Event(name, { cancelable: true }));
    };
    dialog.showModal();
    const allowScrolling = overrideStyles(dialog.ownerDocument.documentElement, {
      overflow: 'hidden',
    });
    callWithEvent('openAutoFocus', (event) => opened(event));
    return () => {
      allowScrolling();
      dialog.close();
      callWithEvent('closeAutoFocus', (event) => closed(event));
    };
  }, [container]);

  // Stops the browser from closing the dialog at once, so that the closing animation can run.
  const cancel = (event: SyntheticEvent) => {
    event.preventDefault();
    onClose();
  };

  return createPortal(
    <dialog {...layer} onCancel={cancel}>
      <div className="vl-mask" aria-hidden="true" onClick={closeOnBackdrop ? onClose : undefined} />
      <div ref={panelElement} tabIndex={-1} {...panel}>
        {children}
      </div>
    </dialog>,
    container,
  );
}
