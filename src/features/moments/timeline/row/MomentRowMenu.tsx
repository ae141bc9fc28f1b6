/*
 * Provides the "more" button of a row and the menu behind it. The parent owns `open`, so it can
 * also open the menu by other means than this button. Up to the first opening only the plain
 * button exists, and after that the same button serves as the trigger of the real menu.
 */
import type { RefObject } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { focusIfConnected } from '#ui/environment/focusReturn.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { EllipsisIcon, type IconComponent } from '#ui/icons/icons.ts';

export interface RowMenuItem {
  key: string;
  label: string;
  icon: IconComponent;
  /**
   * Moves the item below the other items, whatever its place in `items`.
   */
  danger?: boolean;
  onSelect: () => void;
}

interface MomentRowMenuProps {
  title: string;
  items: RowMenuItem[];
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** The element that gets the focus when the menu closes. */
  rowHit: RefObject<HTMLElement | null>;
}

export function MomentRowMenu({ title, items, open, onOpenChange, rowHit }: MomentRowMenuProps) {
  const { t } = useTranslation();
  const wasOpened = useWasTrue(open);
  // The button needs its own click handler only while there is no menu. Later, the menu reports
  // changes through `onOpenChange`, and a second handler would compete with it.
  const button = (
    <IconButton
      tabIndex={-1}
      className="vl-u2-moment__more"
      aria-label={t('ui2.timeline.rowMenu', { title })}
      aria-haspopup="menu"
      aria-expanded={open}
      tooltip={false}
      onClick={wasOpened ? undefined : () => onOpenChange(true)}
    >
      <EllipsisIcon size={16} />
    </IconButton>
  );
  // Render only the button until the first use, because a menu in each row would be slow.
  if (!wasOpened) return button;

  // Both filters keep the given order. For example, delete (dangerous), rename, share becomes
  // rename, share, separator, delete.
  const safe = items.filter(({ danger }) => !danger);
  const dangerous = items.filter(({ danger }) => danger);
  const entry = ({ key, label, icon: Icon, danger, onSelect }: RowMenuItem) => (
    <DropdownMenu.Item key={key} danger={danger} onSelect={onSelect}>
      <Icon size={16} />
      {label}
    </DropdownMenu.Item>
  );
  return (
    <DropdownMenu.Root open={open} onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger>{button}</DropdownMenu.Trigger>
      <DropdownMenu.Content
        align="end"
        onCloseAutoFocus={(event) => {
          // Stops the menu from handling the focus itself, because its trigger is outside the tab
          // order. The focus goes to the row instead.
          event.preventDefault();
          focusIfConnected(rowHit.current);
        }}
      >
        {safe.map(entry)}
        {safe.length > 0 && dangerous.length > 0 && <DropdownMenu.Separator />}
        {dangerous.map(entry)}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
