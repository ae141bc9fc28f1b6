/*
 * Draws a delete button with a trash icon, which a spinner replaces while `loading` is set. Its
 * accessible name is also its tooltip, unless `title` gives another text.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Trash2Icon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';

interface DeleteIconButtonProps extends IconButtonProps {
  /**
   * Without a label, the translated word for deleting is used.
   */
  label?: string;
  /**
   * Applies to the trash icon and the spinner alike, so that the symbol keeps its size when
   * loading starts.
   */
  iconSize?: number;
  /** Shows a spinner and ignores clicks. The button keeps the focus, unlike a disabled one. */
  loading?: boolean;
}

export function DeleteIconButton({
  label,
  iconSize = 15,
  loading = false,
  className,
  title,
  onClick,
  ...attributes
}: DeleteIconButtonProps) {
  const { t } = useTranslation();
  const name = label ?? t('common.delete');
  // The order of the attributes matters: callers can replace the tooltip and `aria-label`, but not
  // the loading state, which comes after the spread.
  return (
    <IconButton
      tooltip={title ?? name}
      aria-label={name}
      {...attributes}
      aria-busy={loading || undefined}
      aria-disabled={loading || undefined}
      onClick={loading ? undefined : onClick}
      className={cn(
        'vl-delete-icon-button size-[32px] text-faint pointer-coarse:min-h-[36px] pointer-coarse:min-w-[36px] transition-colors hover:bg-danger/10 hover:text-danger disabled:pointer-events-none',
        className,
      )}
    >
      {loading ? (
        <Spinner size={iconSize} />
      ) : (
        <AnimatedIcon kind="delete" icon={Trash2Icon} size={iconSize} />
      )}
    </IconButton>
  );
}
