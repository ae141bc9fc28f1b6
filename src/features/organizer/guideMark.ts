import { cn } from '#ui/base/cn.ts';

/** The elements that the guide for organizers can highlight. */
export type GuideTarget =
  | 'conference'
  | 'venue-add'
  | 'venue-form'
  | 'schedule-scope'
  | 'session-add'
  | 'session-publish'
  | 'conference-publish'
  | 'session-start'
  | 'broadcast-video'
  | 'broadcast-record'
  | 'audience-link'
  | 'complete';

/**
 * Returns the attributes of an element that the guide can highlight. `pointedAt` names the element that is highlighted
 * now.
 */
export const guideMark = (name: GuideTarget, pointedAt?: GuideTarget, className?: string) => ({
  'data-guide-target': name,
  className: cn(className, name === pointedAt && 'is-guide-active'),
});
