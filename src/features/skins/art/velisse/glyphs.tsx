/*
 * Holds the skin's small icons, mostly as data. Each of the three sets pairs a common pen with one
 * SVG fragment per kind; `Glyph` looks up the fragment and lets the caller's size replace that of
 * the set. The navigation set leaves through a component, while the summary and moment sets are
 * exported for `summaryIcon` and `momentIcon` to wrap. The microphone and the record button are
 * components of their own, because their shape depends on a state and not on a kind. Strokes use
 * `currentColor`, so the text colour around an icon decides its colour.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { NavGlyph } from '../shared/NavGlyph.tsx';

/**
 * `as const` keeps `round` a literal type, since a plain string doesn't fit the SVG attribute
 * types. The width is missing because each user sets its own.
 */
const pen = { stroke: 'currentColor', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Without `stroke="none"`, the inherited stroke of 1.8 would grow the radius from 1.3 to 2.2.
 */
const dot = <circle cx="12" cy="19.8" r="1.3" fill="currentColor" stroke="none" />;
/**
 * Centred on 12 12. The navigation's `timeline` has the same sheet one unit further right, which
 * leaves room for the curl at its left edge.
 */
const page = <path d="M5.5 2.8h13v18.4h-13Z" />;
/**
 * One quotation mark. `quotes` draws it twice, the second time moved by 10, so that copy starts at
 * x 20.
 */
const curl = 'M10 6C6.3 7.2 4.2 10.2 4.5 14c.3 3 4.8 3.1 5 .2.1-2.2-2.7-2.9-3.5-1.1';

/**
 * The `size` in the frame is also the default glyph size of `summaryIcon`, so a glyph stays at 15
 * whether its box is 20 or 26. Each `DrawnSection` needs an entry; for other kinds, `summaryIcon`
 * shows the standard icon. Fine details set a thinner stroke of their own, which overrides the 1.8
 * of the frame.
 */
export const velisseSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { ...pen, size: 15, strokeWidth: 1.8 },
  drawings: {
    todo: <path d="M3.8 12.5c2.4 1.2 4 2.9 5.2 5.5C11.5 12.5 15 8.5 20.5 5.5" />,
    decisions: (
      <>
        <circle cx="12" cy="12" r="7.4" />
        <path d="M12 1.8v20.4M1.8 12h20.4" strokeWidth={1.3} />
      </>
    ),
    meeting_overview: (
      <>
        {page}
        <path d="M8.8 8h6.4M8.8 12h6.4M8.8 16h3" strokeWidth={1.3} />
      </>
    ),
    questions: (
      <>
        <path d="M7.6 8.7c-.3-3.3 1.7-5.6 4.6-5.6 2.7 0 4.6 1.8 4.6 4.3 0 3.7-4.8 4-4.8 7.9" />
        {dot}
      </>
    ),
    knowledge_points: (
      <path d="M12 6.2C9.5 4 6 3.6 2.5 4.5v14c3.5-.9 7-.5 9.5 1.7 2.5-2.2 6-2.6 9.5-1.7v-14C18 3.6 14.5 4 12 6.2ZM12 6.2v14" />
    ),
    examples: (
      <>
        <path d="M19.5 3C9.5 3 4.8 7.5 6.3 16.8 15.8 17.3 20 12.5 19.5 3Z" />
        <path d="M3.5 21.2C6.5 15 10 11 14.5 8" strokeWidth={1.3} />
      </>
    ),
    risks_issues: (
      <>
        <path d="M12 3v12" />
        {dot}
      </>
    ),
    conflicts: <path d="m5.5 5.5 13 13M18.5 5.5l-13 13" />,
    timeline: (
      <>
        <path d="M12 1.8v1.4M12 7v3.1M12 13.9V17M12 20.8v1.4" strokeWidth={1.3} />
        <g strokeWidth={1.4}>
          <circle cx="12" cy="5.1" r="1.9" />
          <circle cx="12" cy="12" r="1.9" />
          <circle cx="12" cy="18.9" r="1.9" />
        </g>
      </>
    ),
    quotes: (
      <g strokeWidth={1.5}>
        <path d={curl} />
        <path d={curl} transform="translate(10)" />
      </g>
    ),
    speakers: (
      <>
        <circle cx="8.3" cy="7.5" r="3" />
        <circle cx="17" cy="9" r="2.4" />
        <path
          d="M2.5 19c.3-3.8 2.5-5.7 5.8-5.7s5.5 1.9 5.8 5.7M17 14.2c2.7 0 4.3 1.5 4.5 4.5"
          strokeWidth={1.4}
        />
      </>
    ),
    full_content: (
      <>
        <rect x="4.8" y="2.8" width="14.4" height="18.4" rx="1.6" />
        <path d="M8.5 9h7M8.5 14h7" strokeWidth={1.3} />
      </>
    ),
  },
};

/** Two speech bubbles, one behind the other. */
const bubbles = (
  <>
    <path d="M9.8 2.8c4.2 0 7.3 2.5 7.3 5.9s-3.1 5.9-7.3 5.9c-.9 0-1.8-.1-2.6-.3l-3.4 2 .7-3.5c-1.2-1.1-2-2.5-2-4.1 0-3.4 3.1-5.9 7.3-5.9Z" />
    <path
      d="M19.5 9.8c1.4 1 2.2 2.4 2.2 4 0 1.4-.6 2.7-1.7 3.7l.6 3.2-3.2-1.7c-2.6.5-5.2-.2-6.8-1.9"
      strokeWidth={1.3}
    />
  </>
);
/**
 * The outline closes with a diagonal from 18.8 7.8 to 13.8 2.8, and the second path joins the same
 * two points as the fold. Move both together. `file` and `note` share this sheet.
 */
const foldedPage = (
  <>
    <path d="M13.8 2.8H5.2v18.4h13.6V7.8Z" />
    <path d="M13.8 2.8c-.2 3.3 1.3 5 5 5" strokeWidth={1.3} />
  </>
);

/**
 * The frame has no size, because `momentIcon` passes the caller's size or its own usual one.
 * Unlike a summary section, a kind without a drawing here leaves the icon empty.
 */
export const velisseMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { ...pen, strokeWidth: 1.7 },
  drawings: {
    conversation: bubbles,
    note: (
      <>
        {foldedPage}
        <path d="M8.5 12.5h7M8.5 16.5h7" strokeWidth={1.3} />
      </>
    ),
    image: (
      <>
        <rect x="2.8" y="4" width="18.4" height="16" rx="1.6" />
        <path
          d="M3 17c2.5-1 3.8-5.5 6-5.5s2.8 3.7 4.5 3.7 2-1.7 3.5-1.7 2.2 1.8 4 2.5"
          strokeWidth={1.3}
        />
        <circle cx="16" cy="8.3" r="1.4" strokeWidth={1.3} />
      </>
    ),
    file: foldedPage,
    link: (
      <g transform="rotate(-35 12 12)">
        <rect x="1.2" y="8" width="13" height="8" rx="4" />
        <rect x="9.8" y="8" width="13" height="8" rx="4" />
      </g>
    ),
    feed: (
      <>
        <circle cx="5.8" cy="18.2" r="2.3" />
        <path d="M4 10.5c5.5 0 9.5 4 9.5 9.5M4 4c9.2 0 16 6.8 16 16" />
      </>
    ),
    reflection: (
      <>
        <path d="M11.5 3.5a9 9 0 1 0 9.3 11.8A8.3 8.3 0 0 1 11.5 3.5Z" />
        <path d="M18 3v6M15 6h6" strokeWidth={1.3} />
      </>
    ),
  },
};

/**
 * `NavGlyph` supplies the size: 19 for the mobile variant, otherwise 20.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { ...pen, strokeWidth: 1.7 },
  drawings: {
    record: (
      <>
        <rect x="8.5" y="2.5" width="7" height="12" rx="3.5" />
        <path d="M5 11.5c0 4 3 6.5 7 6.5s7-2.5 7-6.5M12 18v3.5M9 21.5h6" />
      </>
    ),
    timeline: (
      <>
        <path d="M6.5 2.8h13v18.4h-13Z" />
        <path d="M10 8h6M10 12h6M10 16h3" strokeWidth={1.3} />
        <path d="M6.5 8.3c-3.4.2-4.6-3.5-2.2-4.3 1.6-.5 2.2 1.7.7 2" strokeWidth={1.2} />
      </>
    ),
    chat: bubbles,
    profile: (
      <>
        <circle cx="12" cy="7.5" r="3.6" />
        <path d="M4.5 20.5c.5-4.8 3.2-7 7.5-7s7 2.2 7.5 7" />
      </>
    ),
  },
};

/**
 * `NavGlyph` doesn't read `recording`, so a slot that uses this component directly looks the same
 * during a recording. `audibleNavIcon` adds that change where it is wanted.
 */
export const VelisseNavGlyph = (props: Omit<SkinSlots['nav.icon'], 'recording'>) => (
  <NavGlyph className="ve-nav-glyph" of={navGlyphs} {...props} />
);

interface VelisseMicGlyphProps {
  size?: number;
  /**
   * The record button sets this in the state `starting`. The curls are an extra path, so the
   * microphone itself doesn't move when they appear.
   */
  open?: boolean;
}

/** Draws a microphone. `open` adds two curls. */
export const VelisseMicGlyph = ({ size = 24, open = false }: VelisseMicGlyphProps) => (
  <Drawing {...pen} size={size} strokeWidth={1.7}>
    <rect x="8.1" y="1.5" width="7.8" height="14.5" rx="3.9" />
    <path d="M12 5v7.5" strokeWidth={1.1} opacity={0.6} />
    <path d="M4.8 11.5c0 4.5 3 7.3 7.2 7.3s7.2-2.8 7.2-7.3M12 18.8v3.5M9.2 22.3h5.6" />
    {open && (
      <path
        d="M7.3 4.8C6.5 2.2 3.7 1 2.2 2.5 1 3.9 2.6 5.7 3.9 4.7M16.7 4.8c.8-2.6 3.6-3.8 5.1-2.3 1.2 1.4-.4 3.2-1.7 2.2"
        strokeWidth={1.3}
      />
    )}
  </Drawing>
);

/**
 * Draws the record button: a microphone that gets two curls when a recording starts, and a framed square during the
 * recording.
 */
export const VelisseRecordGlyph = ({ state }: SkinSlots['record.button']) => (
  <span className="vl-ic" aria-hidden>
    {state === 'recording' ? (
      <Drawing size={26} stroke="currentColor" strokeWidth={2}>
        <rect x="7" y="7" width="10" height="10" rx="2" />
        <path d="M12 6V4M12 18v2M6 12H4M18 12h2" strokeWidth={1.4} />
      </Drawing>
    ) : (
      <VelisseMicGlyph size={26} open={state === 'starting'} />
    )}
  </span>
);
