import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';
import { RailMark } from '../shared/RailMark.tsx';

const mark = paint('--ik-mark');

/** Draws the playback progress as a brush stroke that is darker up to the current position. */
export const InkRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="ik-rail"
    progress={progress}
    line="M2 9.6c30-1.6 52-1 84-.3s60 1.3 90 .2 56-1.2 82-.3"
    ahead={{ stroke: mark, strokeWidth: 2.4, strokeOpacity: 0.24, strokeLinecap: 'round' }}
    played={{ stroke: mark, strokeWidth: 3.4, strokeLinecap: 'round' }}
    texture="ik-brushed"
  >
    {(x) => <RailMark x={x} y={9.2} width={6.4} height={10.8} color={paint('--ik-cinnabar')} />}
  </LineRail>
);
