import { cn } from '#ui/base/cn.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';

/** Shows whether the content below a row is expanded. */
export const OpenChevron = ({ open }: { open: boolean }) => (
  <ChevronRightIcon
    size={14}
    className={cn(
      'shrink-0 text-faint transition-transform motion-reduce:transition-none',
      open && 'rotate-90',
    )}
  />
);
