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
  /** The class of the button. */
  className?: string;
  modal?: boolean;
}

/** A button with three dots that opens a menu of further actions. */
export const MoreMenu = ({
  label,
  iconSize = 16,
  disabled,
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
      >
        <EllipsisIcon size={iconSize} />
      </Button>
    </DropdownMenu.Trigger>
    <DropdownMenu.Content align="end" {...content} />
  </DropdownMenu.Root>
);
