import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';

/** A tendril that grows, with a blossom at its tip. */
export const CountryRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="cs-rail"
    progress={progress}
    line="M3 9.4c22-2.4 42 1.6 64 .4s42-2.2 64-.6 42 1.8 64 .2 40-1.4 62 0"
    inset={3}
    ahead={{
      stroke: paint('--cs-line-soft'),
      strokeOpacity: 0.5,
      strokeWidth: 2,
      strokeLinecap: 'round',
    }}
    played={{ stroke: paint('--cs-mint'), strokeWidth: 3, strokeLinecap: 'round' }}
  >
    {(x) => (
      <>
        <circle cx={x} cy={9.4} r={4.4} fill={paint('--vl-accent')} />
        <circle cx={x} cy={9.4} r={1.8} fill={paint('--cs-butter')} />
      </>
    )}
  </LineRail>
);
