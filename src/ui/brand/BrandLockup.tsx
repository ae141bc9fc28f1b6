import { cn } from '#ui/base/cn.ts';
import { BrandWordmark } from './BrandWordmark.tsx';
import { Ui2Mark } from './Ui2Mark.tsx';

/** The mark beside the product's name. */
export function BrandLockup({ className }: { className?: string }) {
  return (
    <span className={cn('inline-flex items-center gap-2 text-base text-ink', className)}>
      <Ui2Mark />
      <BrandWordmark />
    </span>
  );
}
