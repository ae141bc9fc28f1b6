import { BrandWordmark } from './BrandWordmark.tsx';
import { Ui2Mark } from './Ui2Mark.tsx';

/** The mark beside the product's name. */
export function BrandLockup({ className }: { className?: string }) {
  return (
    <span className={className}>
      <Ui2Mark />
      <BrandWordmark />
    </span>
  );
}
