/*
 * Holds the line drawings of the country skin as tables that map a kind to SVG content, each with
 * a frame of shared stroke settings. Shapes needed in more than one place are constants, so an
 * edit to one of them changes several icons. The navigation table is reached through a component,
 * while the summary and moment tables are exported for the slot files to wrap.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { bead } from '../shared/bead.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Glyph, type Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { paint } from '../shared/paint.ts';

/**
 * The const assertion keeps 'round' a literal type, which the line cap and line join attributes
 * require. With currentColor the strokes follow the text colour around the icon.
 */
const pen = { stroke: 'currentColor', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Shared by the question mark and the exclamation mark. It switches off the stroke, since an
 * inherited width of 1.8 would enlarge the radius from 1.5 to 2.4.
 */
const dot = <circle cx="12" cy="19.4" r="1.5" fill="currentColor" stroke="none" />;
/**
 * One quotation mark, about 4.2 to 10 wide. The second copy is moved by 10.2 and so covers about
 * 14.4 to 20.2.
 */
const quote = 'M10 5.6C6.4 6.7 4.2 9.8 4.2 14a2.9 2.9 0 1 0 2.9-3';
/**
 * Used for both the conversation moment and the chat entry of the navigation.
 */
const bubble =
  'M12 4c-5 0-9 3.2-9 7.3 0 2.2 1.1 4.1 2.9 5.4L5 20.6l4.4-2.2c.8.2 1.7.3 2.6.3 5 0 9-3.2 9-7.4S17 4 12 4Z';

/**
 * Fine details set a thinner stroke than the 1.8 of the frame, so that they do not clog at small
 * sizes. The buds of the timeline turn around their own centres, for example rotate(-38 7.9 10.6)
 * for the bud at 7.9, 10.6, so they tilt without leaving the stem.
 */
export const countrySummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { ...pen, size: 15, strokeWidth: 1.8 },
  drawings: {
    todo: <path d="m4 12.8 5.2 5.2C12 12.6 15.6 8.8 20.4 6" />,
    decisions: (
      <>
        <rect x="3" y="4" width="18" height="16" rx="4.5" />
        <path d="m7.8 12.2 3 3c1.4-2.6 3.2-4.6 5.4-6" />
      </>
    ),
    meeting_overview: (
      <>
        <path d="M12 6.6C9.8 4.9 6.6 4.3 2.8 4.8v13.4c3.8-.5 7 .1 9.2 1.8 2.2-1.7 5.4-2.3 9.2-1.8V4.8c-3.8-.5-7 .1-9.2 1.8Z" />
        <path d="M12 6.6V20" strokeWidth={1.4} />
      </>
    ),
    questions: (
      <>
        <path d="M7.8 8.3a4.3 4.3 0 1 1 6.5 3.7c-1.5.9-2.3 1.6-2.3 3" />
        {dot}
      </>
    ),
    knowledge_points: (
      <path d="M12 21.5v-9M12 12.5C12 8 9 5 3 5c0 4.8 3.2 7.6 9 7.5ZM12 16c0-4 3-6.8 9-6.8 0 4.4-3.2 7-9 6.8Z" />
    ),
    examples: (
      <>
        <circle cx="7.6" cy="16" r="4.8" />
        <circle cx="17.6" cy="14.6" r="3.4" />
        <path d="M8 11.2c.6-3.8 2.8-6.8 6.4-8.4.6 3 1.8 5.4 2.6 8.3" strokeWidth={1.5} />
      </>
    ),
    risks_issues: (
      <>
        <path d="M12 3.6v11" />
        {dot}
      </>
    ),
    conflicts: <path d="M5 4.5c2 7 6.8 12.5 14 15M19 4.5c-2 7-6.8 12.5-14 15" />,
    timeline: (
      <>
        <path d="M12 22V7.5" strokeWidth={1.4} />
        <g strokeWidth={1.5}>
          <ellipse cx="12" cy="4.8" rx="2.3" ry="3" />
          <ellipse cx="7.9" cy="10.6" rx="2.1" ry="3" transform="rotate(-38 7.9 10.6)" />
          <ellipse cx="16.1" cy="13.6" rx="2.1" ry="3" transform="rotate(38 16.1 13.6)" />
        </g>
      </>
    ),
    quotes: (
      <g strokeWidth={1.6}>
        <path d={quote} />
        <path d={quote} transform="translate(10.2)" />
      </g>
    ),
    speakers: (
      <>
        <path
          d="M2.4 12.4V4.8l3.2 2.6a8 8 0 0 1 4.8 0l3.2-2.6v7.6a5.6 5.6 0 0 1-11.2 0Z"
          strokeWidth={1.5}
        />
        <path
          d="M15.8 17.2v-5.4l2 1.6a5 5 0 0 1 2.4 0l2-1.6v5.4a3.2 3.2 0 0 1-6.4 0Z"
          strokeWidth={1.4}
        />
      </>
    ),
    full_content: (
      <>
        <rect x="4.5" y="2.8" width="15" height="18.4" rx="3.5" />
        <path d="M8.5 9h7M8.5 13.8h4" strokeWidth={1.4} />
      </>
    ),
  },
};

/**
 * This frame has no size, unlike the other two. The slot files pass 16 or 14 to momentIcon
 * instead. In the feed icon, the text returned by bead is appended to the path data, so the dot
 * and the arcs form one path with one pen.
 */
export const countryMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { ...pen, strokeWidth: 1.7 },
  drawings: {
    conversation: <path d={bubble} />,
    note: (
      <path d="M7 3.2h7L19.2 8.4v10.2a2.2 2.2 0 0 1-2.2 2.2H7a2.2 2.2 0 0 1-2.2-2.2V5.4A2.2 2.2 0 0 1 7 3.2ZM14 3.4v5h5M8.5 12.6h7M8.5 16.6h4" />
    ),
    image: (
      <path d="M5.6 4.2h12.8A2.6 2.6 0 0 1 21 6.8v10.4a2.6 2.6 0 0 1-2.6 2.6H5.6A2.6 2.6 0 0 1 3 17.2V6.8a2.6 2.6 0 0 1 2.6-2.6ZM3.2 16.4c3.2-5 6-5.8 9-2.8 2.4 2.4 5.2 2.6 8.6.4" />
    ),
    file: (
      <path d="M7 3.2h6.2L19.2 9.2v9.4a2.2 2.2 0 0 1-2.2 2.2H7a2.2 2.2 0 0 1-2.2-2.2V5.4A2.2 2.2 0 0 1 7 3.2ZM13.2 3.4v5.8h5.8" />
    ),
    link: (
      <path d="M10 14.2a4.2 4.2 0 0 0 6 0l3.4-3.4a4.2 4.2 0 0 0-6-6l-1.4 1.4M14 9.8a4.2 4.2 0 0 0-6 0l-3.4 3.4a4.2 4.2 0 0 0 6 6l1.4-1.4" />
    ),
    feed: (
      <path d={`M4.8 11.2a8 8 0 0 1 8 8M4.8 4.4a14.8 14.8 0 0 1 14.8 14.8${bead(5.6, 18.4)}`} />
    ),
    reflection: (
      <path d="M12 2.6c3.6 0 6 3 6 6.8s-2.4 6.8-6 6.8-6-3-6-6.8 2.4-6.8 6-6.8ZM12 16.2v5M8.4 21.2h7.2" />
    ),
  },
};

/**
 * The capsule, cradle, stem and foot are subpaths of one string. The cradle starts at y = 11 with
 * a radius of 6.4 and so reaches down to 17.4, exactly where the stem begins. Change these numbers
 * together.
 */
const microphone =
  'M12 2.8a3.2 3.2 0 0 1 3.2 3.2v5a3.2 3.2 0 0 1-6.4 0V6A3.2 3.2 0 0 1 12 2.8ZM5.6 11a6.4 6.4 0 0 0 12.8 0M12 17.4v3.8M9 21.2h6';

/**
 * The timeline puts its beads at y = 6, 12 and 18, the same heights as the lines beside them, so a
 * row has to be moved in both parts of the string.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { ...pen, size: 20, strokeWidth: 1.7 },
  drawings: {
    record: <path d={microphone} />,
    timeline: (
      <path
        d={`${bead(4.6, 6)}${bead(4.6, 12)}${bead(4.6, 18)}M9.2 6h10.8M9.2 12h10.8M9.2 18h10.8`}
      />
    ),
    chat: <path d={bubble} />,
    profile: (
      <path d="M12 3.2a4.2 4.2 0 1 1 0 8.4 4.2 4.2 0 0 1 0-8.4ZM3.8 20.6c.6-4 3.6-5.8 8.2-5.8s7.6 1.8 8.2 5.8" />
    ),
  },
};

/**
 * Takes no size, so the 20 in the frame is the place to change it. The skin uses this glyph both
 * inside a navigation box and directly as the slot.
 */
export const CountryNavGlyph = ({ item }: { item: NavItem }) => (
  <Glyph of={navGlyphs} kind={item} />
);

/** Draws a microphone with a bud. */
export const CountryMicGlyph = ({ size = 24 }) => (
  <Drawing {...pen} size={size} strokeWidth={1.7}>
    <path d={microphone} />
    <circle cx="19.2" cy="4.6" r="2" fill={paint('--cs-mint')} stroke="none" />
  </Drawing>
);

/** Draws the record button as a vinyl record that turns while a recording is starting or running. */
export const VinylButton = ({ state }: SkinSlots['record.button']) => (
  <span className={cn('vl-cs-vinyl', state !== 'idle' && 'is-spinning')} aria-hidden>
    <span className={cn('vl-cs-vinyl__label', state === 'recording' && 'is-stop')} />
  </span>
);
