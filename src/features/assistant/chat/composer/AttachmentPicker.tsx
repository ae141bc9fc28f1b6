/*
 * Offers the same two attachment choices either as a row of icon buttons or as a menu behind a
 * plus button. Both layouts are built from one shared list, and a click only reports the chosen
 * kind through `onPick`. The component keeps no files or state, so the parent has to do the actual
 * picking.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ImageIcon, PaperclipIcon, PlusIcon } from '#ui/icons/icons.ts';

interface AttachmentPickerProps {
  disabled: boolean;
  /**
   * Gets true for the picture entry and false for the entry that accepts any file.
   */
  onPick: (imagesOnly: boolean) => void;
  /** Shows two buttons instead of a menu. */
  toolbar?: boolean;
}

/**
 * The order here is the display order in both layouts. Each `labelKey` is also the React key, so
 * it must stay unique.
 */
const kinds = [
  { imagesOnly: true, Icon: ImageIcon, labelKey: 'record.addImage' },
  { imagesOnly: false, Icon: PaperclipIcon, labelKey: 'record.addFile' },
] as const;

/** Lets the user choose between adding pictures and adding any files. */
export function AttachmentPicker({ disabled, onPick, toolbar = false }: AttachmentPickerProps) {
  // This hook must stay above the early return, so that it runs on every render even if `toolbar`
  // changes.
  const { t } = useTranslation();
  if (toolbar)
    return kinds.map(({ imagesOnly, Icon, labelKey }) => (
      <Button
        key={labelKey}
        variant="ghost"
        size="icon-sm"
        disabled={disabled}
        aria-label={t(labelKey)}
        tooltip
        onClick={() => onPick(imagesOnly)}
      >
        <Icon size={17} />
      </Button>
    ));
  // The trigger shows only an icon and needs `aria-label` for its name, while the items show their
  // label as text.
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger>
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
        {kinds.map(({ imagesOnly, Icon, labelKey }) => (
          <DropdownMenu.Item key={labelKey} onSelect={() => onPick(imagesOnly)}>
            <Icon size={16} />
            {t(labelKey)}
          </DropdownMenu.Item>
        ))}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
