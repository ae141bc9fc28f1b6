import { cn } from '#ui/base/cn.ts';

/** The product's name as still text, safe to draw into a picture. */
export function BrandWordmark({ className }: { className?: string }) {
  return <span className={cn('font-semibold tracking-tight', className)}>Vorlane</span>;
}
