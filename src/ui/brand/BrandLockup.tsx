/*
 * Puts the tile and the wordmark in one inline row; `className` goes last into the outer span's
 * list of classes.
 */
import { cn } from '#ui/base/cn.ts';
import { BrandTile } from './BrandTile.tsx';
import { BrandWordmark } from './BrandWordmark.tsx';

/** The product's logo beside its name. */
export function BrandLockup({ className }: { className?: string }) {
  return (
    <span className={cn('inline-flex items-center gap-2 text-base text-ink', className)}>
      <BrandTile />
      <BrandWordmark />
    </span>
  );
}
