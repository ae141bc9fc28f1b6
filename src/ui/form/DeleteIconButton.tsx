import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Trash2Icon } from '#ui/icons/icons.ts';

interface DeleteIconButtonProps extends IconButtonProps {
  label?: string;
  iconSize?: number;
}

export function DeleteIconButton({
  label,
  iconSize = 15,
  className,
  title,
  ...attributes
}: DeleteIconButtonProps) {
  const { t } = useTranslation();
  const name = label ?? t('common.delete');
  return (
    <IconButton
      tooltip={title ?? name}
      aria-label={name}
      {...attributes}
      className={cn(
        'vl-delete-icon-button size-[32px] text-faint pointer-coarse:min-h-[36px] pointer-coarse:min-w-[36px] transition-colors hover:bg-danger/10 hover:text-danger disabled:pointer-events-none',
        className,
      )}
    >
      <Trash2Icon size={iconSize} />
    </IconButton>
  );
}
