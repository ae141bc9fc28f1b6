/*
 * Draws the small icons of the ink skin and its record button. The summary icons are mostly
 * stroked lines, while the moment and navigation icons are filled shapes whose lines are the space
 * between an outer and an inner contour. Each table has a `frame` with settings that its drawings
 * inherit, and a single shape can override them. Shapes that several icons need are constants, so
 * a change to one of them reaches each of these icons.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { NavGlyph } from '../shared/NavGlyph.tsx';

/**
 * Turns off the stroke of the frame, because a stroke of 2.1 would enlarge the radius from 1.6 to
 * 2.65.
 */
const dot = <circle cx="12" cy="19.6" r="1.6" fill="currentColor" stroke="none" />;
/**
 * `quotes` draws this path twice. It starts at x 4.2, and the second copy is moved by 9.6, so that
 * one starts at 13.8.
 */
const comma =
  'M4.2 7.6a3 3 0 0 1 6 .2c0 4.4-1.9 7.6-5.3 9.2 1.2-2.1 1.6-4 1.5-6.3a3 3 0 0 1-2.2-3.1Z';

/**
 * The frame sets a stroke of 2.1, and finer details replace it with their own width, such as 1.6
 * for the lines of text in `meeting_overview`. Solid shapes need both a fill and `stroke="none"`.
 */
export const inkSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: {
    size: 15,
    stroke: 'currentColor',
    strokeWidth: 2.1,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  },
  drawings: {
    todo: <path d="M3.8 12.8c2 1.4 3.7 3.1 5.1 5.2C11.8 13 15.5 9 20.5 5.7" />,
    decisions: (
      <>
        <rect x="3.5" y="3.5" width="17" height="17" rx="1.4" />
        <path d="M8.5 12h7" />
      </>
    ),
    meeting_overview: (
      <>
        <path d="M4.5 3h15v18h-15Z" />
        <path d="M8.3 8h7.4M8.3 12h7.4M8.3 16h3.5" strokeWidth={1.6} />
      </>
    ),
    questions: (
      <>
        <path d="M7.8 8a4.3 4.3 0 1 1 6.6 3.7c-1.6 1-2.4 1.8-2.4 3.3" />
        {dot}
      </>
    ),
    knowledge_points: (
      <>
        <path d="M3 4h18v16H3Z" />
        <path d="M9 4v16M15 4v16" strokeWidth={1.5} />
      </>
    ),
    examples: (
      <path d="M12 2.8c3.3 4.5 6.3 7.8 6.3 11.8a6.3 6.3 0 0 1-12.6 0c0-4 3-7.3 6.3-11.8Z" />
    ),
    risks_issues: (
      <>
        <path d="M12 3.5v11" />
        {dot}
      </>
    ),
    conflicts: <path d="m5.5 5.5 13 13M18.5 5.5l-13 13" />,
    timeline: (
      <>
        <path d="M12 2.5v19" strokeWidth={1.6} />
        <g fill="currentColor" stroke="none">
          <circle cx="12" cy="5.5" r="2.6" />
          <circle cx="12" cy="12" r="2.6" />
          <circle cx="12" cy="18.5" r="2.6" />
        </g>
      </>
    ),
    quotes: (
      <g fill="currentColor" stroke="none">
        <path d={comma} />
        <path d={comma} transform="translate(9.6)" />
      </g>
    ),
    speakers: (
      <g strokeWidth={1.8}>
        <rect x="3.5" y="3.5" width="6.8" height="17" rx="1.2" />
        <rect x="13.7" y="3.5" width="6.8" height="17" rx="1.2" />
      </g>
    ),
    full_content: (
      <>
        <rect x="4.5" y="2.8" width="15" height="18.4" rx="1.8" />
        <path d="M8.5 9h7M8.5 14h7" strokeWidth={1.5} />
      </>
    ),
  },
};

/** An outline that is thicker on one side, as if it were drawn with a brush. */
const bubble =
  'M12 3c5.5 0 9.5 3.2 9.5 7.6s-4 7.6-9.5 7.6c-1 0-1.9-.1-2.8-.3L4.6 21l.8-4.6C3.6 15 2.5 13 2.5 10.6 2.5 6.2 6.5 3 12 3Zm.2 1.5c-4.6 0-7.9 2.6-7.9 6 0 2 1 3.6 2.7 4.7l-.3 2 2.2-1.2c.9.3 2 .4 3.3.4 4.6 0 7.8-2.4 7.8-5.9s-3.2-6-7.8-6Z';
/**
 * The inner contour starts 1.6 inside the outer one and is 3.2 smaller in both directions, 11.8 by
 * 15.8 against 15 by 19. This leaves an edge of 1.6 all around.
 */
const page = 'M4.5 2.5h15v19h-15Zm1.6 1.6v15.8h11.8V4.1Z';
/**
 * The last contour cuts the triangle of the fold out of the solid corner. Its `m8.2.9` counts from
 * the start of the inner contour at 6.2, 4.1, so it begins at 14.4, 5 and moves along when the
 * inner contour moves.
 */
const foldedPage = 'M4.5 2.5h9.7l5.3 5.3v13.7h-15Zm1.7 1.6v15.7h11.6V9.2h-5V4.1Zm8.2.9v2.6h2.6Z';
/**
 * Two closed shapes with a narrow gap, the handle and the tip. Both `note` and the record entry of
 * the navigation use them.
 */
const slantedBrush =
  'M19.3 1.8 22 4.5 12.6 14 10 11.4ZM9.3 12.2l2.6 2.6c-.5 2.9-3.1 4.1-7.7 3.9.6-3.8 2.2-6.1 5.1-6.5Z';

/**
 * With the even-odd rule, an inner contour becomes a hole. `link` needs `nonzero` instead, because
 * its two rings overlap and even-odd would leave gaps where they cross. Its rings still have
 * holes, since their inner circles run in the opposite direction to the outer ones.
 */
export const inkMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { fill: 'currentColor', fillRule: 'evenodd' },
  drawings: {
    conversation: (
      <>
        <path d={bubble} />
        <path d="M7 9.8a1.3 1.3 0 1 0 2.6 0 1.3 1.3 0 1 0-2.6 0M10.9 9.8a1.3 1.3 0 1 0 2.6 0 1.3 1.3 0 1 0-2.6 0M14.8 9.8a1.3 1.3 0 1 0 2.6 0 1.3 1.3 0 1 0-2.6 0" />
      </>
    ),
    note: (
      <>
        <path d={slantedBrush} />
        <path d="M2.5 20.8c4-1.3 6.5.9 10 .2s5.5-1.4 9-.6c-3 0-5.5 1.4-9 2s-6.5-1.2-10-.4Z" />
      </>
    ),
    image: (
      <>
        <path d="M2 3.5h20v17H2Zm1.7 1.7v13.6h16.6V5.2Z" />
        <path d="M5 17.5c2.5-2.5 3.2-6.5 5-6.5s2.3 3 3.5 3 1.3-1.5 2.3-1.5 1.7 3 3.2 5ZM14.5 8.5a1.6 1.6 0 1 0 3.2 0 1.6 1.6 0 1 0-3.2 0" />
      </>
    ),
    file: (
      <>
        <path d={foldedPage} />
        <path d="M12.3 14.3h3.8v3.8h-3.8Z" />
      </>
    ),
    link: (
      <path
        d="M2 12a5.6 5.6 0 1 0 11.2 0A5.6 5.6 0 1 0 2 12Zm1.6-.2a4.1 4.1 0 1 1 8.2 0 4.1 4.1 0 1 1-8.2 0ZM10.8 12A5.6 5.6 0 1 0 22 12a5.6 5.6 0 1 0-11.2 0Zm1.6.2a4.1 4.1 0 1 1 8.2 0 4.1 4.1 0 1 1-8.2 0Z"
        fillRule="nonzero"
      />
    ),
    feed: (
      <path d="M3.5 18a2.6 2.6 0 1 0 5.2 0 2.6 2.6 0 1 0-5.2 0ZM4 9.6c6.4-.6 11 4 10.6 10.6h-2C12.8 14.8 9.4 11 4 11.3ZM4 3c10.5-.9 17.8 6.6 17 17.2h-2.2C19.5 10.9 13.5 4.4 4 4.9Z" />
    ),
    reflection: (
      <>
        <path d="M13.8 2.3a6.8 6.8 0 1 0 6.4 9.6 5.6 5.6 0 0 1-6.4-9.6Z" />
        <path d="M4 18.3c3-1 5 .5 8 .1s5-1 8-.1c-3 0-5 1.3-8 1.5s-5-1-8-.3ZM7.5 21.5c2-.6 3 .2 4.7 0s2.8-.5 4.3 0c-1.5.1-2.8.9-4.5 1s-3-.6-4.5-.2Z" />
      </>
    ),
  },
};

/**
 * The shapes share one colour, so a lower opacity is what sets the secondary parts apart.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { fill: 'currentColor', fillRule: 'evenodd' },
  drawings: {
    record: (
      <>
        <path d={slantedBrush} />
        <rect x="3" y="20.7" width="18" height="1.7" rx="0.85" opacity={0.5} />
      </>
    ),
    timeline: (
      <>
        <path d={page} />
        <path d="M8 7h8v1.6H8ZM8 11.2h8v1.6H8ZM8 15.4h4.5V17H8Z" opacity={0.62} />
      </>
    ),
    chat: <path d={bubble} />,
    profile: (
      <>
        <path d="M7.2 7.3a4.8 4.8 0 1 0 9.6 0 4.8 4.8 0 1 0-9.6 0Zm2-.3a3 3 0 1 1 6 0 3 3 0 1 1-6 0Z" />
        <path
          d="M3 21.5c.4-5.3 3.7-8 9-8s8.6 2.7 9 8h-2c-.4-4-2.8-6.1-7-6.1s-6.6 2.1-7 6.1Z"
          opacity={0.72}
        />
      </>
    ),
  },
};

/**
 * The type leaves out `recording`, so a caller that shows this state has to handle it before it
 * draws the glyph.
 */
export const InkNavGlyph = (props: Omit<SkinSlots['nav.icon'], 'recording'>) => (
  <NavGlyph className="ik-nav-glyph" of={navGlyphs} {...props} />
);

interface InkBrushGlyphProps {
  size?: number;
  /**
   * Adds a pale drop at the lower end of the brush. The record button sets it only in the state
   * 'starting'.
   */
  wet?: boolean;
}

/**
 * The two halves mirror each other around x 12, with a gap from 11.45 to 12.55. A change to one
 * half needs the same change in the other.
 */
export const InkBrushGlyph = ({ size = 24, wet = false }: InkBrushGlyphProps) => (
  <Drawing size={size} fill="currentColor">
    <path d="M11.45 1c-.7 4-4.9 6.5-4.9 10.7 0 2.6 1.9 4.3 4.9 4.3ZM12.55 1c.7 4 4.9 6.5 4.9 10.7 0 2.6-1.9 4.3-4.9 4.3Z" />
    <rect x="7.4" y="19.8" width="9.2" height="2.6" rx="1.3" opacity={0.62} />
    {wet && <circle cx="12" cy="16.9" r="2.1" opacity={0.55} />}
  </Drawing>
);

/** Draws the record button: a brush that takes up ink when a recording starts, and a square during the recording. */
export const InkRecordGlyph = ({ state }: SkinSlots['record.button']) => (
  <span className="vl-ic" aria-hidden>
    {state === 'recording' ? (
      <Drawing size={26} fill="currentColor">
        <rect x="6" y="6" width="12" height="12" rx="1" />
      </Drawing>
    ) : (
      <InkBrushGlyph size={26} wet={state === 'starting'} />
    )}
  </span>
);
