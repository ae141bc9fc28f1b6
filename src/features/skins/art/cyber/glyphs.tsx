/*
 * Holds the angular icons of the cyber skin in three tables, for summary sections, moments and
 * navigation entries, each with its own frame of stroke settings. The navigation table stays
 * private behind a component, and the other two are exported for wrapping. The microphone and the
 * record button stand apart from the tables, and the button takes its state from CSS classes
 * alone.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Glyph, type Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';

/**
 * Centred on x = 12 under the question mark. The warning triangle moves it up by 2.2, to y = 15.4
 * to 17.8, so that it sits clear of the base line at 21.
 */
const squareDot = (
  <rect x="10.8" y="17.6" width="2.4" height="2.4" fill="currentColor" stroke="none" />
);
/**
 * Spans x = 3 to 10.5. The copy shifted by 10.5 covers 13.5 to 21, which leaves a gap of 3 between
 * the marks.
 */
const quote = 'M3 5h7.5v7.5L7 18.5H4.4l2-6H3Z';

/**
 * This frame sets no line cap, so strokes end flat as SVG does by default, and the question mark
 * asks for a round cap itself. Solid icons such as the timeline must switch the stroke off, or it
 * would widen their bars.
 */
export const cyberSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { size: 15, stroke: 'currentColor', strokeWidth: 1.8 },
  drawings: {
    todo: <path d="M3.5 3.5h17v17h-17ZM7 12l3.5 3.6L17 8" />,
    decisions: (
      <>
        <circle cx="12" cy="12" r="4" />
        <path d="M1.5 12H8M16 12h6.5" />
      </>
    ),
    meeting_overview: (
      <path d="M2.5 4h19v16h-19ZM2.5 8.5h19M6 12.5h12M6 16.3h7" strokeWidth={1.4} />
    ),
    questions: (
      <>
        <path d="M7.8 8.2a4.2 4.2 0 1 1 6.3 3.7c-1.4.8-2.1 1.5-2.1 2.9" strokeLinecap="round" />
        {squareDot}
      </>
    ),
    knowledge_points: (
      <g strokeWidth={1.4}>
        <ellipse cx="12" cy="6" rx="8" ry="3.2" />
        <path d="M4 6v12c0 1.8 3.6 3.2 8 3.2s8-1.4 8-3.2V6M4 12c0 1.8 3.6 3.2 8 3.2s8-1.4 8-3.2" />
      </g>
    ),
    examples: <path d="m8.5 4.5-6 7.5 6 7.5M15.5 4.5l6 7.5-6 7.5" />,
    risks_issues: (
      <>
        <path d="M12 3.5 21.8 21H2.2ZM12 9v4.6" />
        <g transform="translate(0 -2.2)">{squareDot}</g>
      </>
    ),
    conflicts: <path d="m4.5 4.5 15 15M19.5 4.5l-15 15" />,
    timeline: (
      <path d="M3 3.5h13v4H3ZM3 10h18v4H3ZM3 16.5h9v4H3Z" fill="currentColor" stroke="none" />
    ),
    quotes: (
      <g fill="currentColor" stroke="none">
        <path d={quote} />
        <path d={quote} transform="translate(10.5)" />
      </g>
    ),
    speakers: <path d="M2.5 3.5H13v8H2.5ZM11 12.5h10.5v8H11ZM6.5 11.5v5H11" strokeWidth={1.4} />,
    full_content: <path d="M3.5 3.5h17v17h-17ZM7 8h10M7 12h10M7 16h10" strokeWidth={1.3} />,
  },
};

/**
 * Square caps lengthen each open end by half the stroke width, here 0.9, so the upright line of
 * the reflection icon, drawn from 3 to 21, is painted from 2.1 to 21.9. Leave room for this near
 * the edges.
 */
export const cyberMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { stroke: 'currentColor', strokeWidth: 1.8, strokeLinecap: 'square' },
  drawings: {
    conversation: <path d="M3 4h18v12H10l-5 4.5V16H3Z" />,
    note: <path d="M5 3h9.5L19 7.5V21H5ZM9 11.5h6M9 16h6" />,
    image: <path d="M3 4.5h18v15H3ZM3.5 17.5l5.5-6 4 4 2.5-2.5 5 4.5" />,
    file: <path d="M5 3h8.5L19 8.5V21H5ZM13.5 3.5v5h5" />,
    link: <path d="M10 7.5H3v9h7M14 7.5h7v9h-7M8 12h8" />,
    feed: (
      <>
        <path d="M4 11a9 9 0 0 1 9 9M4 4a16 16 0 0 1 16 16" />
        <circle cx="5.3" cy="18.7" r="2" fill="currentColor" stroke="none" />
      </>
    ),
    reflection: <path d="M12 3v18M4.5 8.5h15M7.5 15.5h9" />,
  },
};

/**
 * The short timeline dashes run from 3.5 to 5 but appear about 3.2 long, because the square caps
 * add 0.85 at both ends. The chat bubble is separate from the conversation one above, so an edit
 * to one does not reach the other.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { size: 20, stroke: 'currentColor', strokeWidth: 1.7, strokeLinecap: 'square' },
  drawings: {
    record: <path d="M9 2.5h6v10.5H9ZM5.5 11a6.5 6.5 0 0 0 13 0M12 17.5v4" />,
    timeline: <path d="M3.5 6H5M9.5 6h11M3.5 12H5M9.5 12h11M3.5 18H5M9.5 18h11" />,
    chat: <path d="M3 4h18v12H11l-5 4.5V16H3Z" />,
    profile: <path d="M8.5 3.5h7v7.5h-7ZM4 20.5a8 6.5 0 0 1 16 0" />,
  },
};

export const CyberNavGlyph = ({ item }: { item: NavItem }) => <Glyph of={navGlyphs} kind={item} />;

/** Draws a microphone in the frame of a viewfinder. */
export const CyberMicGlyph = ({ size = 24 }) => (
  <Drawing size={size} stroke="currentColor" strokeWidth={1.6} strokeLinecap="square">
    <path d="M2.5 3.5h3M18.5 3.5h3M2.5 21h3M18.5 21h3M6 10.5a6 6 0 0 0 12 0M12 16.5V21M9.5 21h5" />
    <rect x="9.5" y="3.5" width="5" height="9" fill="currentColor" stroke="none" />
  </Drawing>
);

/** Draws the record button as a target. A line moves across the target while a recording is starting or running. */
export const CyberRecordReticle = ({ state }: SkinSlots['record.button']) => (
  <span className={cn('vl-cy-reticle', state !== 'idle' && 'is-armed')} aria-hidden>
    <span className={cn('vl-cy-reticle__core', state === 'recording' && 'is-stop')} />
    <span className="vl-cy-reticle__scan" />
  </span>
);
