import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon } from '#ui/icons/icons.ts';

interface VoiceMenuProps {
  /** Of the element that says what is chosen here. */
  labelId: string;
  /** Says which voice is chosen. */
  text: string;
  /** Empty for none. */
  value: string;
  onChange: (featureId: string) => void;
  disabled: boolean;
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  children: ReactNode;
}

/** Chooses one of the known voices, about which more is said than their names. */
export const VoiceMenu = ({
  labelId,
  text,
  value,
  onChange,
  disabled,
  children,
  ...opening
}: VoiceMenuProps) => (
  <DropdownMenu.Root modal={false} {...opening}>
    <DropdownMenu.Trigger asChild>
      <Button
        variant="outline"
        className="w-full justify-between px-3"
        aria-describedby={labelId}
        disabled={disabled}
      >
        <span className="truncate">{text}</span>
        <ChevronDownIcon size={16} />
      </Button>
    </DropdownMenu.Trigger>
    <DropdownMenu.Content
      aria-labelledby={labelId}
      className="w-(--radix-dropdown-menu-trigger-width) max-w-none"
    >
      <DropdownMenu.RadioGroup value={value} onValueChange={onChange}>
        {children}
      </DropdownMenu.RadioGroup>
    </DropdownMenu.Content>
  </DropdownMenu.Root>
);
