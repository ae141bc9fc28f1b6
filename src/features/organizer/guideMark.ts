import { cn } from '#ui/base/cn.ts';

/** The places at which the guide for organizers points. */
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

/** Lets the guide point at an element, and shows whether it does. */
export const guideMark = (name: GuideTarget, pointedAt?: GuideTarget, className?: string) => ({
  'data-guide-target': name,
  className: cn(className, name === pointedAt && 'is-guide-active'),
});
