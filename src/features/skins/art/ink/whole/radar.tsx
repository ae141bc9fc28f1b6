/*
 * Draws the skill radar of a profile with ink colours. `radarOutline` turns four sets of SVG
 * attributes into the path component, and the marker is drawn separately at the point it receives.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';

const brushed = { className: 'ik-brushed', stroke: paint('--ik-mark') };

/**
 * `outline` doesn't spread `brushed`, because it needs another stroke colour with the same class.
 */
export const InkRadarPath = radarOutline({
  outermost: { ...brushed, fill: paint('--vl-panel'), strokeWidth: 1.3, strokeOpacity: 0.5 },
  ring: { ...brushed, strokeWidth: 0.9, strokeOpacity: 0.26 },
  wash: { className: 'ik-washed', fill: paint('--ik-mark', 0.16) },
  outline: {
    className: 'ik-brushed',
    stroke: paint('--ik-cinnabar'),
    strokeWidth: 1.6,
    strokeOpacity: 0.82,
  },
});

export const InkRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) => (
  <circle
    className="ik-carved"
    cx={x}
    cy={y}
    r={selected ? 4.2 : 2.6}
    fill={selected ? paint('--ik-cinnabar') : paint('--ik-mark', 0.45)}
  />
);
