import * as Dialog from 'radix-ui/dialog';
import {
  memo,
  useEffect,
  useId,
  useLayoutEffect,
  useState,
  type MouseEvent,
  type ReactNode,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { focusIfConnected, focusReturnTarget } from '#ui/environment/focusReturn.ts';
import { holdFocus } from './holdFocus.ts';
import { keepOwnEscape } from './keepOwnEscape.ts';
import { NativeDialogLayer } from './NativeDialogLayer.tsx';
import { keepOpenForToasts } from './outsidePress.ts';
import { SheetContainerContext, useSheetContainer } from './sheetContainer.ts';
import { moveSheet, type SheetPlacement } from './sheetMotion.ts';
import { useClosingWithPart } from './shownPart.ts';

type SheetMaterial = 'regular' | 'soft' | 'glass';

export interface FloatingSheetProps {
  open: boolean;
  onClose: () => void;
  /** Called when the user leaves the part of the page from which the dialog was opened. The default is `onClose`. */
  onLeave?: () => void;
  title?: ReactNode;
  headerActions?: ReactNode;
  /** The accessible name of a dialog without a title. */
  ariaLabel?: string;
  placement?: SheetPlacement;
  material?: SheetMaterial;
  width?: number | string;
  height?: number | string;
  closeOnBackdrop?: boolean;
  /** Call `preventDefault` on the event to set the focus yourself. */
  onOpenAutoFocus?: (event: Event) => void;
  onCloseAutoFocus?: (event: Event) => void;
  className?: string;
  children?: ReactNode;
}

const materials: Record<SheetMaterial, string> = {
  regular: '',
  soft: 'vl-soft-surface',
  glass: 'vl-sheet--glass',
};

/** Keeps showing the last content while `held` is set, so that a dialog doesn't change during its closing animation. */
const Held = memo(
  ({ children }: { held: boolean; children: ReactNode }) => children,
  (_, next) => next.held,
);

/**
 * A dialog: a card above the dimmed page, in the centre or at an edge. The focus goes to the element with
 * `data-autofocus`, or else to the dialog itself.
 */
export function FloatingSheet({
  open,
  onClose,
  onLeave = onClose,
  title,
  headerActions,
  ariaLabel,
  placement = 'center',
  material = 'regular',
  width,
  height,
  closeOnBackdrop = true,
  onOpenAutoFocus,
  onCloseAutoFocus,
  className,
  children,
}: FloatingSheetProps) {
  const titleId = useId();
  const container = useSheetContainer();
  const page = container?.ownerDocument ?? document;
  const [layer, setLayer] = useState<HTMLElement | null>(null);
  const [shown, setShown] = useState(() => ({ mounted: open, returnFocus: openerIn(page) }));
  if (open && !shown.mounted) setShown({ mounted: true, returnFocus: openerIn(page) });

  useLayoutEffect(() => {
    if (!layer) return;
    const parts = {
      panel: layer.querySelector<HTMLElement>('.vl-floating-window')!,
      mask: layer.querySelector<HTMLElement>('.vl-mask')!,
    };
    return moveSheet(parts, placement, open, () =>
      setShown((current) => ({ ...current, mounted: false })),
    );
  }, [layer, open, placement]);

  useEffect(
    () => (layer ? holdFocus(layer.querySelector('.vl-floating-window')!) : undefined),
    [layer],
  );
  useClosingWithPart(open, onLeave);

  if (!shown.mounted) return null;

  const requestClose = () => {
    if (open) onClose();
  };
  const focusWindow = (event: Event) => {
    onOpenAutoFocus?.(event);
    if (event.defaultPrevented) return;
    event.preventDefault();
    const opened = event.currentTarget as HTMLElement;
    const first = opened.querySelector<HTMLElement>('[data-autofocus]') ?? opened;
    first.focus({ preventScroll: true });
  };
  const giveFocusBack = (event: Event) => {
    onCloseAutoFocus?.(event);
    if (event.defaultPrevented) return;
    event.preventDefault();
    focusIfConnected(shown.returnFocus);
  };

  const name = title ? { 'aria-labelledby': titleId } : { 'aria-label': ariaLabel };
  const layerClass = `vl-floating-layer vl-floating-layer--${placement}`;
  const panel = {
    className: cn(
      'vl-card vl-sheet vl-floating-window vl-glass-host',
      materials[material],
      className,
    ),
    style: { width, height },
    onClickCapture: open ? undefined : refuse,
  };
  const content = (
    <Held held={!open}>
      {title ? (
        <TitledContent
          title={title}
          titleId={titleId}
          headerActions={headerActions}
          onClose={requestClose}
        >
          {children}
        </TitledContent>
      ) : (
        children
      )}
    </Held>
  );

  if (page !== document) {
    return (
      <NativeDialogLayer
        container={container!}
        layer={{ ref: setLayer, className: layerClass, ...name }}
        panel={panel}
        closeOnBackdrop={closeOnBackdrop}
        onClose={requestClose}
        onOpenAutoFocus={focusWindow}
        onCloseAutoFocus={giveFocusBack}
      >
        {/* Menus and dialogs that are opened from here must be rendered inside the native dialog, because the rest of
           the page can't be used. */}
        <SheetContainerContext value={layer ?? undefined}>{content}</SheetContainerContext>
      </NativeDialogLayer>
    );
  }
  // `Dialog.Root` always counts as open, because the dialog is removed only after its closing animation.
  return (
    <Dialog.Root open onOpenChange={requestClose}>
      <Dialog.Portal container={container}>
        <Dialog.Overlay ref={setLayer} className={layerClass}>
          <div className="vl-mask" aria-hidden="true" />
          <Dialog.Content
            {...panel}
            {...name}
            aria-describedby={undefined}
            onOpenAutoFocus={focusWindow}
            onCloseAutoFocus={giveFocusBack}
            onEscapeKeyDown={keepOwnEscape}
            onPointerDownOutside={(event) => {
              if (closeOnBackdrop) keepOpenForToasts(event);
              else event.preventDefault();
            }}
          >
            {content}
          </Dialog.Content>
        </Dialog.Overlay>
      </Dialog.Portal>
    </Dialog.Root>
  );
}

function TitledContent({
  title,
  titleId,
  headerActions,
  onClose,
  children,
}: Pick<FloatingSheetProps, 'title' | 'headerActions' | 'onClose' | 'children'> & {
  titleId: string;
}) {
  const { t } = useTranslation();
  return (
    <div className="vl-floating-window-content">
      <header className="vl-floating-window-header">
        <h2 id={titleId}>{title}</h2>
        {headerActions}
        <IconButton
          data-floating-close=""
          className="vl-reach"
          aria-label={t('common.close')}
          tooltip={false}
          onClick={onClose}
        >
          ×
        </IconButton>
      </header>
      <div className="vl-floating-window-body">{children}</div>
    </div>
  );
}

/** Ignores a click in a dialog that is closing, so that a second click doesn't repeat an action. */
function refuse(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Returns the element from which the user opened the dialog. For an item of a menu, this is the menu's button, because
 * the menu closes.
 */
const openerIn = (page: Document) =>
  page === document ? focusReturnTarget() : (page.activeElement as HTMLElement | null);
