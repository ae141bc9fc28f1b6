import { cn } from '#ui/base/cn.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';

/** Points at what opens below a row: down while it is open. */
export const OpenChevron = ({ open }: { open: boolean }) => (
  <ChevronRightIcon
    size={14}
    className={cn(
      'shrink-0 text-faint transition-transform motion-reduce:transition-none',
      open && 'rotate-90',
    )}
  />
);
