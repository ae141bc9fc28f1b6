/*
 * Wraps the Radix dialog parts in the application's styles and groups them in one object. Radix
 * keeps the open state in `Root` and shares it with the other parts through context, so they must
 * be rendered inside it. The content is a column of limited height, in which the header and footer
 * keep their place while the body scrolls.
 */
import * as Window from 'radix-ui/dialog';
import type { ComponentProps } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import { keepOpenForToasts } from '#ui/sheet/outsidePress.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';

interface ContentProps extends ComponentProps<typeof Window.Content> {
  showCloseButton?: boolean;
}

/**
 * Renders the overlay and the window into the sheet container, with the window one layer above the
 * overlay. The caller's attributes follow `onPointerDownOutside`, so a caller that passes its own
 * handler replaces `keepOpenForToasts`. The close button comes after the children, and so also
 * after them in the Tab order.
 */
function Content({ showCloseButton = true, className, children, ...attributes }: ContentProps) {
  const { t } = useTranslation();
  return (
    <Window.Portal container={useSheetContainer()}>
      <Window.Overlay
        data-slot="dialog-overlay"
        className="vl-dialog-overlay fixed inset-0 z-100"
      />
      <Window.Content
        onPointerDownOutside={keepOpenForToasts}
        {...attributes}
        data-slot="dialog-content"
        className={cn(
          'vl-dialog-content fixed top-1/2 left-1/2 z-101 flex max-h-[calc(100dvh-24px)] w-[calc(100%-24px)] max-w-[32rem] -translate-1/2 flex-col overflow-hidden rounded-xl border border-line bg-panel text-sm text-ink shadow-xl outline-none',
          className,
        )}
      >
        {children}
        {showCloseButton && (
          <Window.Close asChild>
            <IconButton
              tooltip={t('common.close')}
              className="absolute top-3 right-3 size-8 rounded-full text-muted transition-colors hover:bg-surface hover:text-ink"
            >
              <XIcon size={16} />
              <span className="sr-only">{t('common.close')}</span>
            </IconButton>
          </Window.Close>
        )}
      </Window.Content>
    </Window.Portal>
  );
}

/**
 * The wide right padding (`pr-14`, 3.5rem) keeps a long title clear of the close button, which
 * takes up 2.75rem from the right edge.
 */
const Header = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div
    {...attributes}
    data-slot="dialog-header"
    className={cn('grid gap-1 py-4 pr-14 pl-5', className)}
  />
);

/**
 * Without `min-h-0`, this flex item couldn't shrink below its content, and a long text would push
 * the footer out of the window instead of scrolling.
 */
const Body = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div
    {...attributes}
    data-slot="dialog-body"
    className={cn('min-h-0 flex-1 overflow-y-auto overscroll-contain px-5 py-1', className)}
  />
);

/**
 * On narrow screens the buttons are stacked in reverse, so the last one in the markup is on top.
 */
const Footer = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div
    {...attributes}
    data-slot="dialog-footer"
    className={cn(
      'flex flex-col-reverse gap-2 px-5 py-4 *:max-w-full sm:flex-row sm:flex-wrap sm:justify-end',
      className,
    )}
  />
);

/**
 * Radix names the dialog for screen readers after this element, so keep a title even in a custom
 * layout.
 */
const Title = ({ className, ...attributes }: ComponentProps<typeof Window.Title>) => (
  <Window.Title
    {...attributes}
    data-slot="dialog-title"
    className={cn('text-base font-bold wrap-anywhere', className)}
  />
);

const Description = ({ className, ...attributes }: ComponentProps<typeof Window.Description>) => (
  <Window.Description
    {...attributes}
    data-slot="dialog-description"
    className={cn('text-[0.8125rem] text-muted', className)}
  />
);

/** The parts of a dialog, for a custom layout. For a ready-made dialog, use `FloatingSheet`. */
export const Dialog = {
  Root: Window.Root,
  Trigger: Window.Trigger,
  Close: Window.Close,
  Content,
  Header,
  Body,
  Footer,
  Title,
  Description,
};
