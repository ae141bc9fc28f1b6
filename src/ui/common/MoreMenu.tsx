import type { ComponentProps } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { EllipsisIcon } from '#ui/icons/icons.ts';
import { DropdownMenu } from './DropdownMenu.tsx';

interface MoreMenuProps extends Pick<
  ComponentProps<typeof DropdownMenu.Content>,
  'children' | 'onCloseAutoFocus'
> {
  label: string;
  iconSize?: number;
  disabled?: boolean;
  /** Ignores clicks. The button keeps the focus, unlike a disabled one. */
  busy?: boolean;
  /** The class of the button. */
  className?: string;
  modal?: boolean;
}

/** A button with three dots that opens a menu of further actions. */
export const MoreMenu = ({
  label,
  iconSize = 16,
  disabled,
  busy,
  className,
  modal,
  ...content
}: MoreMenuProps) => (
  <DropdownMenu.Root modal={modal}>
    <DropdownMenu.Trigger>
      <Button
        variant="ghost"
        size="icon-sm"
        className={className}
        aria-label={label}
        tooltip
        disabled={disabled}
        aria-disabled={busy || undefined}
      >
        <EllipsisIcon size={iconSize} />
      </Button>
    </DropdownMenu.Trigger>
    <DropdownMenu.Content align="end" {...content} />
  </DropdownMenu.Root>
);
