import type { SVGAttributes } from 'react';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { buildRadarPath } from './radarPath.ts';

type Look = SVGAttributes<SVGPathElement>;

interface RadarLook {
  outermost: Look;
  ring: Look;
  /** The filled area of the user's values. */
  wash: Look;
  outline: Look;
}

/** Creates the component that draws the rings and the values of a radar chart. */
export const radarOutline = ({ outermost, ring, wash, outline }: RadarLook) =>
  function RadarOutline({ points, kind, ...place }: SkinSlots['profile.radar.path']) {
    const path = { d: buildRadarPath(points), fill: 'none', strokeLinejoin: 'round' } as const;
    if (kind === 'ring') return <path {...path} {...(place.outermost ? outermost : ring)} />;
    return (
      <>
        <path {...path} {...wash} />
        <path {...path} {...outline} />
      </>
    );
  };
