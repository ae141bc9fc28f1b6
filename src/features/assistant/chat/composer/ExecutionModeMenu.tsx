import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { type ExecutionMode, executionModes, isExecutionMode } from '../executionMode.ts';

interface ExecutionModeMenuProps {
  value: ExecutionMode;
  disabled: boolean;
  onChange: (mode: ExecutionMode) => void;
}

/** How freely the assistant may act. */
export function ExecutionModeMenu({ value, disabled, onChange }: ExecutionModeMenuProps) {
  const { t } = useTranslation();
  const label = t('chat.executionMode.label');
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger asChild>
        <Button
          variant="ghost"
          size="sm"
          className="px-2"
          disabled={disabled}
          aria-label={`${label}：${t(`chat.executionMode.${value}`)}`}
        >
          {t(`chat.executionMode.${value}`)}
          <ChevronDownIcon size={14} />
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content side="top" align="end" className="w-72">
        <DropdownMenu.Label>{label}</DropdownMenu.Label>
        <DropdownMenu.RadioGroup
          value={value}
          onValueChange={(mode) => {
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
