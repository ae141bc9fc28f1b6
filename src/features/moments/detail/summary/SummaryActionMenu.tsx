import { type MouseEvent, type ReactNode, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Popover } from '#ui/base/Popover.tsx';
import { EllipsisIcon } from '#ui/icons/icons.ts';
import { DetailToggle } from '../header/DetailToggle.tsx';

/**
 * Keeps the focus in an editor that was opened from the menu. The editor would close if the menu button got the focus.
 */
function keepEditorFocus(event: Event) {
  if (document.activeElement !== document.body) event.preventDefault();
}

/** Button that opens a menu with further actions. The menu closes after a click on any of its buttons. */
export function SummaryActionMenu({ busy, children }: { busy: boolean; children: ReactNode }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const closeAfterAction = ({ target }: MouseEvent) => {
    if ((target as Element).closest('button')) setOpen(false);
  };
  const label = t('todos.moreActions');
  return (
    <Popover.Root open={open} onOpenChange={setOpen}>
      <Popover.Trigger asChild>
        <DetailToggle label={label} aria-haspopup="menu" loading={busy}>
          <EllipsisIcon size={18} />
        </DetailToggle>
      </Popover.Trigger>
      <Popover.Content
        align="end"
        aria-label={label}
        className="grid w-max min-w-52 p-1!"
        onClick={closeAfterAction}
        onCloseAutoFocus={keepEditorFocus}
      >
        {children}
      </Popover.Content>
    </Popover.Root>
  );
}
