/*
 * Holds the pink line icons as tables, each with a `frame` of common attributes and one drawing
 * per kind. The summary and moment tables are exported for the slot files to wrap, while the
 * navigation table is reached through `PinkNavGlyph`. Colours come mostly from `currentColor`, so
 * an icon follows the text around it. The record button is different: it consists of plain spans
 * that get their look from the styles, plays in every state but idle, and adds the stop mark only
 * while recording.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { bead } from '../shared/bead.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Glyph, type Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { paint } from '../shared/paint.ts';

const tube = { stroke: 'currentColor', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Without `stroke="none"`, the dot would inherit the line of the frame. At a stroke width of 2,
 * its radius would grow from 1.5 to 2.5.
 */
const dot = <circle cx="12" cy="19.6" r="1.5" fill="currentColor" stroke="none" />;
/**
 * One quotation mark, which covers 4 to 9.8 horizontally. The second copy is moved by 10.2 and
 * covers 14.2 to 20, so the pair is centred in the 24 units.
 */
const quote = 'M9.8 5.8A8.4 8.4 0 0 0 4 13.8a2.9 2.9 0 1 0 2.9-2.9';
/**
 * Used for both the conversation moment and the chat navigation item, so a change here alters both
 * icons.
 */
const bubble =
  'M7 3.8h10a4 4 0 0 1 4 4v5a4 4 0 0 1-4 4h-5.6L6.6 20.6v-3.8A4 4 0 0 1 3 12.8v-5a4 4 0 0 1 4-4Z';

/**
 * In `timeline`, the line is cut into pieces that stop at the circles, because the circles aren't
 * filled and a continuous line would show through. For example, the first circle ends at 4.7 + 2.3
 * = 7, and the next piece starts at 6.9.
 */
export const pinkSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { ...tube, size: 15, strokeWidth: 2 },
  drawings: {
    todo: <path d="m4 12.5 5.5 5.5L20 6.5" />,
    decisions: <path d="M13.5 2.5 5 13.5h6l-1 8 9-11.5h-6.5Z" />,
    meeting_overview: (
      <>
        <rect x="3" y="4.5" width="18" height="15" rx="4" />
        <path d="M7.5 10h9M7.5 14.2h5.5" strokeWidth={1.6} />
      </>
    ),
    questions: (
      <>
        <path d="M7.6 8a4.4 4.4 0 1 1 6.6 3.8c-1.5.9-2.2 1.7-2.2 3.2" />
        {dot}
      </>
    ),
    knowledge_points: (
      <>
        <rect x="6" y="6" width="12" height="12" rx="3" />
        <path d="M12 2v4M12 18v4M2 12h4M18 12h4" strokeWidth={1.6} />
      </>
    ),
    examples: (
      <path d="m12 2.7 2.8 6 6.5.8-4.8 4.5 1.3 6.5-5.8-3.2-5.8 3.2 1.3-6.5-4.8-4.5 6.5-.8Z" />
    ),
    risks_issues: (
      <>
        <path d="M12 3.5v11.2" />
        {dot}
      </>
    ),
    conflicts: <path d="m5.5 5.5 13 13M18.5 5.5l-13 13" />,
    timeline: (
      <>
        <path d="M12 1.5v1M12 6.9v2.7M12 14.4v2.7M12 21.5v1" strokeWidth={1.6} />
        <g strokeWidth={1.8}>
          <circle cx="12" cy="4.7" r="2.3" />
          <circle cx="12" cy="12" r="2.3" />
          <circle cx="12" cy="19.3" r="2.3" />
        </g>
      </>
    ),
    quotes: (
      <g strokeWidth={1.8}>
        <path d={quote} />
        <path d={quote} transform="translate(10.2)" />
      </g>
    ),
    speakers: (
      <>
        <circle cx="8.6" cy="7.6" r="3.7" />
        <circle cx="17.6" cy="9.4" r="2.6" />
        <path d="M2 20a6.6 6 0 0 1 13.2 0M18 15.2a4.3 4.3 0 0 1 4.2 4.3" strokeWidth={1.7} />
      </>
    ),
    full_content: (
      <>
        <rect x="3.5" y="3.5" width="17" height="17" rx="4" />
        <path d="M3.5 9.2h17M3.5 14.8h17" strokeWidth={1.6} />
      </>
    ),
  },
};

/**
 * The circle of `reflection` is made of two half arcs, because an SVG arc that ends at its
 * starting point draws nothing. `bead` supplies path data, so the point of `feed` belongs to the
 * same path as its curves.
 */
export const pinkMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { ...tube, strokeWidth: 1.5 },
  drawings: {
    conversation: <path d={bubble} />,
    note: <path d="M5 3h9l5 5v13H5ZM14 3v5h5M8.5 12.5h7M8.5 16.5h4.5" />,
    image: <path d="M3 4.5h18v15H3ZM3.2 17l5.3-6 3.5 4 3.5-5 5.3 6.5" />,
    file: <path d="M5 3h8l6 6v12H5ZM13 3v6h6" />,
    link: <path d="M6 8h5a4 4 0 0 1 0 8H6a4 4 0 0 1 0-8ZM13 8h5a4 4 0 0 1 0 8h-5a4 4 0 0 1 0-8Z" />,
    feed: <path d={`M5 11a8 8 0 0 1 8 8M5 4.5A14.5 14.5 0 0 1 19.5 19${bead(5.8, 18.2)}`} />,
    reflection: <path d="M12 3a9 9 0 1 1 0 18 9 9 0 0 1 0-18ZM12 8v8M8 12h8" />,
  },
};

/**
 * The `timeline` path begins with the result of `bead`, so that text must start with a move
 * command. The lines after it start with their own `M`.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { ...tube, size: 20, strokeWidth: 1.5 },
  drawings: {
    record: (
      <path d="M12 2.5a3 3 0 0 1 3 3V11a3 3 0 0 1-6 0V5.5a3 3 0 0 1 3-3ZM5.5 11a6.5 6.5 0 0 0 13 0M12 17.5v4M8.5 21.5h7" />
    ),
    timeline: (
      <path d={`${bead(4.5, 6)}${bead(4.5, 12)}${bead(4.5, 18)}M9 6h11.5M9 12h11.5M9 18h11.5`} />
    ),
    chat: <path d={bubble} />,
    profile: <path d="M12 3.5a4 4 0 1 1 0 8 4 4 0 0 1 0-8ZM4 20.5a8 6 0 0 1 16 0" />,
  },
};

/**
 * Reads only `item`. When this component fills the navigation slot directly, a recording therefore
 * doesn't change the icon.
 */
export const PinkNavGlyph = ({ item }: { item: NavItem }) => <Glyph of={navGlyphs} kind={item} />;

/** Draws a microphone inside a dashed circle. */
export const PinkMicGlyph = ({ size = 24 }) => (
  <Drawing {...tube} size={size} strokeWidth={1.5}>
    <circle cx="12" cy="11" r="8.5" stroke={paint('--vl-blue', 0.45)} strokeDasharray="3 3" />
    <path d="M12 4.5a2.3 2.3 0 0 1 2.3 2.3v4a2.3 2.3 0 0 1-4.6 0v-4A2.3 2.3 0 0 1 12 4.5ZM7 11a5 5 0 0 0 10 0M12 16v5.5M9 21.5h6" />
  </Drawing>
);

/** Draws the record button as a turntable that plays while a recording is starting or running. */
export const TurntableButton = ({ state }: SkinSlots['record.button']) => (
  <span className={cn('vl-pk-turntable', state !== 'idle' && 'is-playing')} aria-hidden>
    <span className="vl-pk-turntable__disc" />
    <span className="vl-pk-turntable__arm" />
    {state === 'recording' && <span className="vl-pk-turntable__stop" />}
  </span>
);
