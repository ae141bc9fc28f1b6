/*
 * Draws a small button with a left arrow. The label is its accessible name even when it isn't
 * shown as text.
 */
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';

interface BackButtonProps extends Omit<ButtonProps, 'children' | 'tooltip'> {
  label: string;
  showLabel?: boolean;
}

/** A button that leads back to the parent page. */
export function BackButton({
  label,
  showLabel = false,
  className,
  ...attributes
}: BackButtonProps) {
  // Callers can replace the variant and the size, but not the name or `tooltip`, which come after
  // the spread.
  return (
    <Button
      variant="ghost"
      size="sm"
      {...attributes}
      aria-label={label}
      tooltip
      className={cn(showLabel ? 'min-w-0 shrink' : 'size-9 p-0', className)}
    >
      <ArrowLeftIcon size={18} className="shrink-0" />
      {showLabel && <span className="truncate">{label}</span>}
    </Button>
  );
}
