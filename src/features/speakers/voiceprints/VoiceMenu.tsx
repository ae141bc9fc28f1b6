import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon } from '#ui/icons/icons.ts';

interface VoiceMenuProps {
  /** Id of the element that labels the menu. */
  labelId: string;
  /** Text on the button, such as the name of the chosen voice. */
  text: string;
  /** Id of the chosen voiceprint. Empty if no voiceprint is chosen. */
  value: string;
  onChange: (featureId: string) => void;
  disabled: boolean;
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  children: ReactNode;
}

/** Menu for choosing a voiceprint. Unlike a plain select field, each entry can show details besides the name. */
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
    <DropdownMenu.Trigger>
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
