/*
 * Draws the larger atompunk pictures: the level meter, the vacuum tube, the control desk, the
 * assistant's lamp, the brand mark and the nameplate. In each one Figure takes the class name and
 * outer size, and Drawing sets up the coordinate box, so shapes are placed in box units and not in
 * the size requested by the caller. Movement is left to class names such as is-armed and ap-blink,
 * which depend on the component's props. The nameplate also passes a height of half its size,
 * because its box is 96 by 48.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../../shared/Drawing.tsx';
import { Figure } from '../../shared/Figure.tsx';
import { paint } from '../../shared/paint.ts';

/**
 * Colours used by several pictures are named once here through their CSS custom properties. The
 * line and surface colours are requested where they are used.
 */
const accent = paint('--vl-accent');
const chrome = paint('--ap-chrome-edge');
const enamel = paint('--ap-enamel');
const green = paint('--ap-green');
const navy = paint('--ap-navy');
const orange = paint('--ap-orange');
const panel = paint('--vl-panel');

/** The angles of the marks on the meter, in degrees from the vertical. */
const marks = [-60, -45, -30, -15, 0, 15, 30, 45, 60];

/** Returns the SVG path of a mark. The mark begins 34 units from the pivot of the needle, and ends 40 units from it. */
function markPath(degrees: number): string {
  // Math.sin and Math.cos expect radians, so 60 degrees becomes about 1.047.
  const angle = (degrees * Math.PI) / 180;
  // Measures from the needle's pivot at (60, 84), with 0 degrees pointing straight up. That is why
  // sine gives the horizontal part and cosine the vertical one, which is subtracted because y
  // grows downwards in SVG. Negative angles fall to the left of the pivot. Moving the pivot means
  // changing these numbers together with the needle and its hub in AtompunkVuMeter.
  const at = (radius: number) =>
    `${(60 + radius * Math.sin(angle)).toFixed(2)} ${(84 - radius * Math.cos(angle)).toFixed(2)}`;
  // For 0 degrees this gives M60.00 50.00L60.00 44.00, whose outer end is exactly where the
  // resting needle ends. For 60 degrees it gives M89.44 67.00L94.64 64.00. AtompunkVuMeter draws
  // the marks from 45 degrees upwards in the accent colour, and the others inherit navy from their
  // group.
  return `M${at(34)}L${at(40)}`;
}

/** Draws a level meter beside the record button. The needle moves when a recording starts. */
export function AtompunkVuMeter({ state }: SkinSlots['record.idle.companion']) {
  // Only 'starting' counts as armed. It adds the is-armed class and turns the left lamp from navy
  // to green; in any other state the meter is drawn at rest.
  const isArmed = state === 'starting';
  return (
    <Figure className={cn('ap-figure ap-vu', isArmed && 'is-armed')}>
      <Drawing box="120 120" stroke={navy} strokeWidth={2}>
        <rect x="4" y="10" width="112" height="100" rx="4" fill={enamel} strokeWidth={3} />
        <rect x="10" y="17" width="100" height="70" rx="2" fill={panel} stroke={chrome} />
        <g className="ap-outlined" stroke={navy}>
          {marks.map((degrees) => (
            <path key={degrees} d={markPath(degrees)} stroke={degrees >= 45 ? accent : undefined} />
          ))}
        </g>
        <g className="ap-vu__needle">
          <path d="M60 84V44" stroke={accent} strokeWidth={3} />
          <circle cx="60" cy="84" r="4" fill={navy} stroke="none" />
        </g>
        <rect x="14" y="94" width="12" height="9" fill={isArmed ? green : navy} />
        <rect x="32" y="94" width="12" height="9" fill={orange} />
        <rect x="76" y="94" width="30" height="9" fill={enamel} />
      </Drawing>
    </Figure>
  );
}

/** Draws a glowing vacuum tube, shown while a recording is processed. */
export const AtompunkTube = ({ size = 96 }) => (
  <Figure className="ap-figure ap-tube ap-outlined" size={size}>
    <Drawing box="96 96" stroke={navy} strokeWidth={3}>
      <path d="M28 12h40v46a20 16 0 0 1-40 0Z" fill={panel} />
      <rect x="24" y="68" width="48" height="20" rx="2" fill={enamel} />
      <path d="M26 10h44" stroke={chrome} strokeWidth={4} />
      <path
        className="ap-tube__filament"
        d="M39 24v26a9 9 0 0 0 18 0V24"
        stroke={orange}
        strokeLinecap="round"
      />
    </Drawing>
  </Figure>
);

/** Draws a control desk for the sign-in page. */
export const AtompunkConsole = ({ size = 140 }) => (
  <Figure className="ap-figure" size={size}>
    <Drawing box="140 140" stroke={chrome} strokeWidth={2}>
      <rect
        x="8"
        y="16"
        width="124"
        height="108"
        rx="5"
        fill={enamel}
        stroke={navy}
        strokeWidth={4}
      />
      <rect x="18" y="26" width="48" height="38" rx="2" fill={panel} />
      <rect x="74" y="26" width="48" height="38" rx="2" fill={panel} />
      <path d="M23 56h11l8-22 8 22h11" stroke={accent} strokeWidth={3} />
      <path d="M79 56c8 0 10-16 19-16s11 16 19 16" stroke={green} strokeWidth={3} />
      <rect x="18" y="72" width="104" height="12" fill={panel} />
      <rect x="20" y="75" width="58" height="6" fill={orange} stroke="none" />
      {[26, 48, 70, 92, 114].map((x, index) => (
        <circle key={x} cx={x} cy="104" r="7" fill={index === 1 ? accent : navy} />
      ))}
    </Drawing>
  </Figure>
);

/** Draws the assistant as a lamp that lights up while the assistant speaks. */
export const AtompunkAssistantLamp = ({
  size = 28,
  speaking,
}: SkinSlots['chat.assistant.avatar']) => (
  <Figure className={cn('ap-figure', speaking && 'ap-blink')} size={size}>
    <Drawing box="28 28">
      <rect
        x="2"
        y="2"
        width="24"
        height="24"
        rx="2"
        fill={enamel}
        stroke={navy}
        strokeWidth={2.5}
      />
      <circle
        cx="14"
        cy="14"
        r="7"
        fill={speaking ? green : navy}
        stroke={chrome}
        strokeWidth={2}
      />
    </Drawing>
  </Figure>
);

/** Draws the brand mark as a dial. */
export const AtompunkBrandMark = ({ size = 32 }) => (
  <Figure className="ap-figure" size={size}>
    <Drawing box="32 32" stroke={paint('--vl-line')} strokeWidth={2}>
      <rect x="1" y="1" width="30" height="30" rx="2" fill={panel} />
      <circle cx="16" cy="16" r="8.5" fill={accent} />
      <circle cx="16" cy="16" r="3.4" fill={panel} stroke="none" />
      <path d="M16 3.5V6M16 26v2.5" />
    </Drawing>
  </Figure>
);

/** Draws an empty nameplate, for pages without content. */
export const AtompunkNameplate = ({ size = 96 }) => (
  <Figure className="ap-figure" size={size} height={size / 2}>
    <Drawing box="96 48" stroke={paint('--vl-line')} strokeWidth={2}>
      <rect x="1" y="1" width="94" height="46" rx="2" fill={paint('--vl-surface')} />
      <path d="M20 24h56" strokeWidth={3} strokeLinecap="square" />
      <path d="M10 24h.01M86 24h.01" strokeWidth={5} strokeLinecap="round" />
    </Drawing>
  </Figure>
);
