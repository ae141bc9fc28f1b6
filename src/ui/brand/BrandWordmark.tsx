import { cn } from '#ui/base/cn.ts';

/** The product's name as plain text without animation, so that it can be exported as part of an image. */
export function BrandWordmark({ className }: { className?: string }) {
  return <span className={cn('font-semibold tracking-tight', className)}>Vorlane</span>;
}
