import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { paint } from '../shared/paint.ts';
import { Paw } from './Paw.tsx';

/** Draws a microphone with whiskers. */
export const DoudouMicGlyph = ({ size = 24, whiskers = true }) => (
  <Drawing
    size={size}
    stroke="currentColor"
    strokeWidth={2}
    strokeLinecap="round"
    strokeLinejoin="round"
  >
    <rect x="8.6" y="1.8" width="6.8" height="11.2" rx="3.4" />
    <path d="M5.4 11.4a6.6 6.6 0 0 0 13.2 0M12 18v3.4M8.6 21.4h6.8" />
    {whiskers && (
      <path d="M5.8 4.8 2.6 3.6M5.8 7.6H2.2M18.2 4.8l3.2-1.2M18.2 7.6h3.6" strokeWidth={1.4} />
    )}
  </Drawing>
);

/** Draws the record button as a paw, or as a rounded stop symbol during a recording. */
export const DoudouRecordGlyph = ({ state }: SkinSlots['record.button']) => (
  <span className="vl-ic" aria-hidden>
    <Drawing size={26}>
      {state === 'recording' ? (
        <rect x="7" y="7" width="10" height="10" rx="4" fill="currentColor" />
      ) : (
        <Paw opacity={state === 'starting' ? 1 : 0.88} />
      )}
    </Drawing>
  </span>
);

/** Draws the play button as a paw with a play or pause symbol. */
export const DoudouPlayToggle = ({ playing }: SkinSlots['player.toggle']) => (
  <Drawing size={21}>
    <Paw />
    {playing ? (
      <path
        d="M10 13.6v5.8M14 13.6v5.8"
        stroke={paint('--vl-accent')}
        strokeWidth={1.7}
        strokeLinecap="round"
      />
    ) : (
      <path d="m9.7 12.8 6.4 3.7-6.4 3.7Z" fill={paint('--vl-accent')} />
    )}
  </Drawing>
);
