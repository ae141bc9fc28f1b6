import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ImageIcon, PaperclipIcon, PlusIcon } from '#ui/icons/icons.ts';

interface AttachmentPickerProps {
  disabled: boolean;
  onPick: (imagesOnly: boolean) => void;
}

/** Asks for pictures or for any files. */
export function AttachmentPicker({ disabled, onPick }: AttachmentPickerProps) {
  const { t } = useTranslation();
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger asChild>
        <Button
          variant="ghost"
          size="icon-sm"
          disabled={disabled}
          aria-label={t('chat.addAttachment')}
          tooltip
        >
          <PlusIcon size={18} />
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content side="top">
        <DropdownMenu.Item onSelect={() => onPick(true)}>
          <ImageIcon size={16} />
          {t('record.addImage')}
        </DropdownMenu.Item>
        <DropdownMenu.Item onSelect={() => onPick(false)}>
          <PaperclipIcon size={16} />
          {t('record.addFile')}
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
