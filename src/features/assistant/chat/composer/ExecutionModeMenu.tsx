/*
 * Draws a button with the current execution mode and a menu with one radio item for each mode. The
 * component is controlled: it keeps no copy of the mode, so the check mark moves only after the
 * caller passes a new `value`. It announces the keyboard shortcut but doesn't handle the key
 * itself.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  ChevronDownIcon,
  HandIcon,
  type IconComponent,
  MessageCircleIcon,
  ZapIcon,
} from '#ui/icons/icons.ts';
import {
  type ExecutionMode,
  executionModes,
  executionModeText,
  isExecutionMode,
} from '../executionMode.ts';

/**
 * The `Record` type makes a mode without an icon a type error.
 */
const icons: Record<ExecutionMode, IconComponent> = {
  auto: ZapIcon,
  ask: HandIcon,
  chat: MessageCircleIcon,
};

/** In the text field, this shortcut switches to the next mode. */
const changingKey = 'Shift+Tab';

interface ExecutionModeMenuProps {
  value: ExecutionMode;
  disabled: boolean;
  onChange: (mode: ExecutionMode) => void;
}

/** Lets the user choose how freely the assistant may act. */
export function ExecutionModeMenu({ value, disabled, onChange }: ExecutionModeMenuProps) {
  const { t } = useTranslation();
  // Serves as the button's tooltip and as the menu's heading. The button's accessible name is
  // built from the current mode instead. Each mode also needs two texts: for `ask` they are
  // `chat.executionMode.ask` and `chat.executionMode.askDescription`.
  const label = t('chat.executionMode.label');
  const Icon = icons[value];
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger>
        <Button
          variant="ghost"
          size="sm"
          className="px-2"
          disabled={disabled}
          aria-label={executionModeText(t, value)}
          aria-keyshortcuts={changingKey}
          tooltip={label}
          data-tooltip-keys={changingKey}
        >
          <Icon size={15} />
          <span className="max-sm:hidden">{t(`chat.executionMode.${value}`)}</span>
          <ChevronDownIcon size={14} className="max-sm:hidden" />
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content side="top" align="end" className="w-72">
        <DropdownMenu.Label>{`${label} (${changingKey})`}</DropdownMenu.Label>
        <DropdownMenu.RadioGroup
          value={value}
          onValueChange={(mode) => {
            // The menu reports a value that isn't typed as an `ExecutionMode`. The check narrows
            // it, and a value that isn't a mode is ignored.
            if (isExecutionMode(mode)) onChange(mode);
          }}
        >
          {executionModes.map((mode) => (
            <DropdownMenu.RadioItem key={mode} value={mode} mark="check">
              <span className="grid">
                <span className="font-medium">{t(`chat.executionMode.${mode}`)}</span>
                <span className="text-xs text-muted">
                  {t(`chat.executionMode.${mode}Description`)}
                </span>
              </span>
            </DropdownMenu.RadioItem>
          ))}
        </DropdownMenu.RadioGroup>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
