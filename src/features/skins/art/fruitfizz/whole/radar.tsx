/*
 * Sets up the look of the radar chart and of the markers on its values. The shape gets its styles
 * once, when the module loads, while a marker depends on its position and on whether it is
 * selected.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';

const syrup = paint('--fz-syrup');

/**
 * The grid lines use opacities of 0.42 and 0.2, so the outline of the values stands out against
 * them.
 */
export const FruitfizzRadarPath = radarOutline({
  outermost: { fill: paint('--vl-panel'), stroke: syrup, strokeWidth: 1.8, strokeOpacity: 0.42 },
  ring: { stroke: syrup, strokeWidth: 1, strokeOpacity: 0.2 },
  wash: { fill: paint('--fz-watermelon', 0.26) },
  outline: { stroke: paint('--fz-watermelon'), strokeWidth: 2.2 },
});

/** Marks a value in the radar chart with a bubble. */
export const FruitfizzRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) => (
  <>
    <circle
      cx={x}
      cy={y}
      r={selected ? 4.8 : 3}
      fill={paint(selected ? '--fz-mango' : '--fz-fizz')}
      stroke={syrup}
      strokeWidth={1.2}
      strokeOpacity={selected ? 0.85 : 0.4}
    />
    {selected && (
      <circle
        cx={x - 1.2}
        cy={y - 1.4}
        r={1.2}
        fill="rgb(var(--fz-glass-hi) / var(--fz-glass-hi-a))"
      />
    )}
  </>
);
