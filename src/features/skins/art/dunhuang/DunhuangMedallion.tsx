/*
 * Builds a round ornament in the surrounding text colour by drawing one pearl and one petal above
 * the centre and repeating each by rotation.
 */
import { Drawing } from '../shared/Drawing.tsx';

/**
 * Turns about (16, 16), the centre of the 32-unit box. A count of 6 gives 0, 60 and on to 300
 * degrees; the strings differ, so they also serve as React keys.
 */
const turns = (count: number) =>
  Array.from({ length: count }, (_, index) => `rotate(${(360 / count) * index} 16 16)`);

/** Draws a lotus flower from above, inside a ring of pearls. */
export const DunhuangMedallion = ({ size = 32 }) => (
  <Drawing size={size} box="32 32" stroke="currentColor" strokeWidth={1.2}>
    <g fill="currentColor" stroke="none" opacity={0.85}>
      {turns(12).map((turn) => (
        <circle key={turn} cx="16" cy="2.6" r="1.5" transform={turn} />
      ))}
    </g>
    <circle cx="16" cy="16" r="10.4" opacity={0.7} />
    {turns(6).map((turn) => (
      <path
        key={turn}
        d="M16 15.6c-3-1-3.6-4.3 0-8 3.6 3.7 3 7 0 8Z"
        strokeLinejoin="round"
        transform={turn}
      />
    ))}
    <circle cx="16" cy="16" r="2.2" fill="currentColor" stroke="none" />
  </Drawing>
);
