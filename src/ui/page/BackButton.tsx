import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';

interface BackButtonProps extends Omit<ButtonProps, 'children' | 'tooltip'> {
  label: string;
  showLabel?: boolean;
}

/** The way back to the page above. */
export function BackButton({
  label,
  showLabel = false,
  className,
  ...attributes
}: BackButtonProps) {
  return (
    // Beside its own text the hint would say the same again where there is room for both.
    <Tooltip label={label} contentClassName={showLabel ? 'sm:hidden' : undefined}>
      <Button
        variant="ghost"
        size="sm"
        {...attributes}
        aria-label={label}
        className={cn('shrink-0', !showLabel && 'size-9 p-0', className)}
      >
        <ArrowLeftIcon size={18} />
        {showLabel && <span className="truncate">{label}</span>}
      </Button>
    </Tooltip>
  );
}
