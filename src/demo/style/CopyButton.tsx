/*
 * Copies a given text when clicked and briefly confirms it with another icon and label.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CheckIcon, CopyIcon } from '#ui/icons/icons.ts';
import { useBriefFlag } from '#ui/toast/useBriefFlag.ts';

interface CopyButtonProps extends ButtonProps {
  text: string;
  label: string;
}

export function CopyButton({ text, label, ...attributes }: CopyButtonProps) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(1600);
  const Icon = copied ? CheckIcon : CopyIcon;
  // The attributes come after the variant and the size, so a caller can override those, but before
  // onClick, so a handler passed in is replaced. If copying fails, the label simply stays as it
  // was.
  return (
    <Button
      variant="ghost"
      size="sm"
      {...attributes}
      onClick={() => void copyText(text).then(showCopied, () => {})}
    >
      <Icon size={14} />
      {copied ? t('common.copied') : label}
    </Button>
  );
}
