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

/** Lets the guide find an element, and shows whether it points at it now. */
export const guideMark = (target: GuideTarget, active = false) => ({
  'data-guide-target': target,
  'data-guide-active': active || undefined,
});
