import { clamp } from '#base/clamp.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Rail } from '../shared/Rail.tsx';
import { black, blocks, white, yellow } from './blocks.tsx';

/** Draws the playback progress as a band that fills with colour. */
export const HollandRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="dsj-rail" progress={progress}>
    {(played) => (
      <>
        {blocks([white, 0, 4, 260, 10], [yellow, 0, 4, played, 10])}
        <rect
          y={4}
          width={260}
          height={10}
          stroke={black}
          strokeWidth={3}
          vectorEffect="non-scaling-stroke"
        />
        {blocks([black, clamp(played - 2, 0, 256), 0, 4, 18])}
      </>
    )}
  </Rail>
);
