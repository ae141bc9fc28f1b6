/*
 * Holds the line drawings for summary sections, moments and navigation, along with the microphone
 * and the record button. The three glyph sets pair a frame of common stroke settings with one
 * drawing per kind, and Glyph picks the drawing by its kind. Strokes and solid parts use
 * currentColor, so the icons follow the text colour around them. The record button differs: any
 * state but 'idle' adds the is-live class, while only 'recording' replaces the round hub with a
 * square.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Glyph, type Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';

/**
 * Makes a shape solid. The explicit stroke of 'none' is needed because the shape would otherwise
 * inherit the frame's outline and look thicker.
 */
const filled = { fill: 'currentColor', stroke: 'none' };
/**
 * The dot of the question mark and of the warning sign, centred on x = 12. The warning sign moves
 * it up by 2.4, so it spans 15.4 to 18.2 and clears both the stroke ending at 13.4 and the
 * triangle's base at 21.5.
 */
const squareDot = <rect x="10.6" y="17.8" width="2.8" height="2.8" {...filled} />;

/**
 * A drawing may override the frame: full_content sets a stroke of 1.6 instead of 2.2 to keep its
 * rows apart. The solid blocks in timeline are 3.6 high with gaps of 1.6, so a new block would
 * need a taller case.
 */
export const atompunkSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { size: 15, stroke: 'currentColor', strokeWidth: 2.2 },
  drawings: {
    todo: <path d="M3 3h18v18H3ZM7 12l3.6 3.8L17 8" />,
    decisions: (
      <>
        <rect x="1.5" y="5.5" width="21" height="13" rx="6.5" />
        <circle cx="16" cy="12" r="3.6" {...filled} />
      </>
    ),
    meeting_overview: <path d="M2.5 4h19v16h-19ZM6 16l6-7.5 6 7.5" />,
    questions: (
      <>
        <path d="M7.6 8a4.4 4.4 0 1 1 6.6 3.9c-1.5.9-2.2 1.6-2.2 3.3" strokeLinecap="round" />
        {squareDot}
      </>
    ),
    knowledge_points: (
      <>
        <circle cx="12" cy="12" r="9.4" />
        <circle cx="12" cy="12" r="3.4" />
      </>
    ),
    examples: <path d="M1 13.5h4.5L9 5l5 14 3.5-8.5 1.5 3h4" />,
    risks_issues: (
      <>
        <path d="M12 3.2 22 21.5H2ZM12 9v4.4" />
        <g transform="translate(0 -2.4)">{squareDot}</g>
      </>
    ),
    conflicts: <path d="m4 4 16 16M20 4 4 20" />,
    timeline: (
      <>
        <rect x="6" y="1.5" width="12" height="21" />
        <path d="M10 5h4v3.6h-4ZM10 10.2h4v3.6h-4ZM10 15.4h4V19h-4Z" {...filled} />
      </>
    ),
    quotes: <path d="M2.5 5H10v8l-3 6H4l2-6H2.5ZM14 5h7.5v8l-3 6h-3l2-6H14Z" {...filled} />,
    speakers: (
      <>
        <path d="M2.5 2.5h8v19h-8ZM14 8h7.5v13.5H14Z" />
        <path d="M5 14h3v3.6H5ZM16.3 14h3v3.6h-3Z" {...filled} />
      </>
    ),
    full_content: <path d="M3 3h18v18H3ZM3 9h18M3 15h18" strokeWidth={1.6} />,
  },
};

/**
 * Unlike the other two sets, this frame has no size; the slot maps that use moment icons set 16.
 */
export const atompunkMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { stroke: 'currentColor', strokeWidth: 2 },
  drawings: {
    conversation: <path d="M2.5 3.5h19V16h-10L6.5 20.5V16h-4Z" />,
    note: <path d="M4.5 2.5H15l4.5 4.5v14.5h-15ZM8 11.5h8M8 16h8" />,
    image: <path d="M2.5 4h19v16h-19ZM2.5 17.5l6.5-7 4.5 4.5 3-3 5 4.5" />,
    file: <path d="M4.5 2.5h9l6 6v13h-15ZM13.5 2.5v6h6" />,
    link: <path d="M10.5 7.5h-8v9h8M13.5 7.5h8v9h-8M7 12h10" />,
    feed: (
      <>
        <path d="M3.5 11a9.5 9.5 0 0 1 9.5 9.5M3.5 4A16.5 16.5 0 0 1 20 20.5" />
        <circle cx="5.6" cy="18.4" r="2.3" {...filled} />
      </>
    ),
    reflection: <path d="M3.5 3.5h17v17h-17ZM12 3.5v17M3.5 12h17" />,
  },
};

const navGlyphs: Glyphs<NavItem> = {
  frame: { size: 20, stroke: 'currentColor', strokeWidth: 2 },
  drawings: {
    record: <path d="M8.5 2.5h7v11h-7ZM5 11a7 7 0 0 0 14 0M12 18v4" />,
    timeline: <path d="M2.5 6h3M8.5 6h13M2.5 12h3M8.5 12h13M2.5 18h3M8.5 18h13" />,
    chat: <path d="M2.5 4h19v12.5H12l-5 4.5v-4.5H2.5Z" />,
    profile: <path d="M8 3h8v8H8ZM3.5 21.5a8.5 7 0 0 1 17 0" />,
  },
};

/**
 * Takes just the item; the active and recording states are left to the wrapper in the slot map.
 */
export const AtompunkNavGlyph = ({ item }: { item: NavItem }) => (
  <Glyph of={navGlyphs} kind={item} />
);

/** Draws a microphone with a lamp. */
export const AtompunkMicGlyph = ({ size = 24 }) => (
  <Drawing size={size} stroke="currentColor" strokeWidth={2}>
    <path d="M8 2h8v11.5H8ZM4.8 10.5a7.2 7.2 0 0 0 14.4 0M12 17.7V21M7.5 21.5h9" />
    <circle cx="12" cy="6" r="1.7" {...filled} />
  </Drawing>
);

/** Draws the record button as a gauge. The needle moves while a recording is starting or running. */
export const AtompunkRecordGauge = ({ state }: SkinSlots['record.button']) => (
  <span className={cn('vl-ap-gauge', state !== 'idle' && 'is-live')} aria-hidden>
    <Drawing size={62} box="64 64" stroke="currentColor" strokeWidth={2}>
      <circle cx="32" cy="32" r="27" />
      <path d="M14.7 22a20 20 0 0 1 34.6 0M32 12v5.5M17.9 17.9l3.9 3.9M46.1 17.9l-3.9 3.9" />
      {state === 'recording' ? (
        <rect x="27.5" y="27.5" width="9" height="9" rx="1.5" {...filled} />
      ) : (
        <circle cx="32" cy="32" r="3.5" {...filled} />
      )}
    </Drawing>
    <span className="vl-ap-gauge__needle" />
  </span>
);
