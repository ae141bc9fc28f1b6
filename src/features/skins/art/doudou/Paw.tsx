import type { SVGAttributes } from 'react';

/** One pad below and four toes above it, in a box of 24 by 24. */
export const pawShape =
  'M12 10.8c3.3 0 7.3 3.9 7.3 7.2 0 2.5-1.9 3.7-4 3.3-1.2-.2-2.2-.5-3.3-.5s-2.1.3-3.3.5c-2.1.4-4-.8-4-3.3 0-3.3 4-7.2 7.3-7.2Z' +
  'M2.08 11.8a1.9 2.6-25 1 0 3.44-1.6a1.9 2.6-25 1 0-3.44 1.6Z' +
  'M6.72 6.18a2 2.9-8 1 0 3.96-.56a2 2.9-8 1 0-3.96.56Z' +
  'M13.32 5.62a2 2.9 8 1 0 3.96.56a2 2.9 8 1 0-3.96-.56Z' +
  'M18.48 10.2a1.9 2.6 25 1 0 3.44 1.6a1.9 2.6 25 1 0-3.44-1.6Z';

export const Paw = (attributes: SVGAttributes<SVGPathElement>) => (
  <path d={pawShape} fill="currentColor" stroke="none" {...attributes} />
);
