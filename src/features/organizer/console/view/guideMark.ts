import { cn } from '#ui/base/cn.ts';
import type { BroadcastGuideTarget } from './workspaceProps.ts';

/** Lets the guide point at an element, and shows whether it does. */
export const guideMark = (
  name: BroadcastGuideTarget,
  pointedAt?: BroadcastGuideTarget,
  className?: string,
) => ({
  'data-guide-target': name,
  className: cn(className, name === pointedAt && 'is-guide-active'),
});
