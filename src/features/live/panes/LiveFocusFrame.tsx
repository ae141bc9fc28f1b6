/*
 * Covers the window with a modal dialog that has a head and a close button above its children. The
 * dialog has no open state of its own: it is open for as long as it is mounted, and both the
 * button and Radix report a wish to close through the same callback. The children are placed under
 * a `SourceJumpProvider` whose jump is null.
 */
import * as Dialog from 'radix-ui/dialog';
import { type ReactNode, useRef } from 'react';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Minimize2Icon } from '#ui/icons/icons.ts';
import { keepOwnEscape } from '#ui/sheet/keepOwnEscape.ts';

interface LiveFocusFrameProps {
  /** Shown above the summary, beside the close button. */
  head?: ReactNode;
  /**
   * The parent must stop rendering the frame here. `open` is fixed to true, so the frame would
   * otherwise stay on the screen.
   */
  onClose: () => void;
  children: ReactNode;
}

/** Shows only the summary, for example on a screen for everybody in the room. */
export function LiveFocusFrame({ head, onClose, children }: LiveFocusFrameProps) {
  const { t } = useTranslation();
  const exit = useRef<HTMLButtonElement>(null);
  return (
    <Dialog.Root open onOpenChange={onClose}>
      <Dialog.Portal>
        {/* The overlay prevents the page behind it from scrolling. */}
        <Dialog.Overlay className="fixed inset-0 z-100 bg-bg">
          <Dialog.Content
            aria-describedby={undefined}
            onEscapeKeyDown={keepOwnEscape}
            onOpenAutoFocus={(event) => {
              // Radix would otherwise focus the first tabbable element, which can be a control in
              // `head`, because that comes before the close button.
              event.preventDefault();
              exit.current?.focus();
            }}
            className="flex h-full flex-col gap-3 p-3 pt-[max(0.75rem,env(safe-area-inset-top))] pb-[max(0.75rem,env(safe-area-inset-bottom))] md:p-6"
          >
            <Dialog.Title className="sr-only">{t('record.liveSummary')}</Dialog.Title>
            <div className="mx-auto flex w-full max-w-5xl items-start gap-3">
              <div className="min-w-0 flex-1">{head}</div>
              <Button
                variant="ghost"
                size="icon-sm"
                ref={exit}
                aria-label={t('record.liveSummaryFullscreenExit')}
                onClick={onClose}
              >
                <Minimize2Icon size={18} />
              </Button>
            </div>
            <div className="mx-auto min-h-0 w-full max-w-5xl flex-1 text-[1.125em]">
              <SourceJumpProvider jump={null}>{children}</SourceJumpProvider>
            </div>
          </Dialog.Content>
        </Dialog.Overlay>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
