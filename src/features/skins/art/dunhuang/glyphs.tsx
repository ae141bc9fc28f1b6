/*
 * Holds the small icons as data, together with the few components that react to props. Each icon
 * set pairs a frame, the props shared by its icons, with drawings keyed by kind. Shapes are drawn
 * in currentColor, so an icon follows the text colour around it. The lamp is shared: the record
 * button lights it while a recording starts, then changes to a square drawn at the same size of
 * 26.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { NavGlyph } from '../shared/NavGlyph.tsx';

/**
 * The const assertion keeps 'round' as a literal type; widened to string it would no longer fit
 * the stroke props of an SVG element. The width is left out because the sets differ: 1.7 for
 * sections, 1.6 for moments and navigation.
 */
const chisel = { stroke: 'currentColor', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Shared by the question and risk glyphs, whose strokes end near y 15, so the dot from 18.6 to
 * 21.2 stays clear of them. It turns off the inherited stroke, which would otherwise make it
 * larger.
 */
const dot = <circle cx="12" cy="19.9" r="1.3" fill="currentColor" stroke="none" />;
/**
 * Kept as path data, not as an element, so the quotes glyph can draw it twice with different
 * transforms: the second copy starts at x 14.3 instead of 4.3.
 */
const cloudCurl = 'M4.3 17.5C1.7 12 4 6.5 8 6.5c2.8 0 4 2.2 3 4.2-.9 1.7-3.4 1.3-3.3-.6';
/**
 * Drawn at full size for a reflection and at 0.9 for examples. There the shift of 1.2 keeps it
 * centred: 12 * 0.9 + 1.2 = 12. A change here shows in both sets.
 */
const lotus = (
  <>
    <path d="M12 3.5c-4 4-4 9 0 13.2 4-4.2 4-9.2 0-13.2ZM8.8 8.5C6.3 7.6 4 7.7 2.3 8.5c.7 5 4.5 8 9.7 8.2M15.2 8.5c2.5-.9 4.8-.8 6.5 0-.7 5-4.5 8-9.7 8.2" />
    <path d="M6 20.7h12" strokeWidth={1.3} />
  </>
);

/**
 * Main lines take the frame's width of 1.7, and finer details set a smaller one. The dots of
 * knowledge_points keep the inherited stroke, so they reach 1.1 + 0.85 = 1.95 units from their
 * centre; those of the timeline switch it off and keep their plain radius of 1.9.
 */
export const dunhuangSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { ...chisel, size: 15, strokeWidth: 1.7 },
  drawings: {
    todo: <path d="m3.8 12.8 5.2 5.2L20.2 6" />,
    decisions: (
      <>
        <path d="m12 2.2 9.8 9.8-9.8 9.8L2.2 12Z" />
        <circle cx="12" cy="12" r="2.2" fill="currentColor" stroke="none" />
      </>
    ),
    meeting_overview: (
      <>
        <path d="M5.5 4.5h13v15h-13Z" />
        <path
          d="M5.5 4.5c-3.2-.6-4.2 3.4-1.5 3.6M5.5 19.5c-3.2.6-4.2-3.4-1.5-3.6M18.5 4.5c3.2-.6 4.2 3.4 1.5 3.6M18.5 19.5c3.2.6 4.2-3.4 1.5-3.6"
          strokeWidth={1.2}
        />
        <path d="M8.8 10h6.4M8.8 14h6.4" strokeWidth={1.3} />
      </>
    ),
    questions: (
      <>
        <path d="M7.6 8a4.4 4.4 0 1 1 6.7 3.8c-1.6 1-2.3 1.8-2.3 3.5" />
        {dot}
      </>
    ),
    knowledge_points: (
      <>
        <path d="M3 5.5h18M3 12h18M3 18.5h18" />
        <g fill="currentColor">
          <circle cx="12" cy="5.5" r="1.1" />
          <circle cx="12" cy="12" r="1.1" />
          <circle cx="12" cy="18.5" r="1.1" />
        </g>
      </>
    ),
    examples: <g transform="translate(1.2 1.2) scale(0.9)">{lotus}</g>,
    risks_issues: (
      <>
        <path d="M12 3v12" />
        {dot}
      </>
    ),
    conflicts: (
      <>
        <path d="m4.5 4.5 5.6 5.6M13.9 13.9l5.6 5.6M19.5 4.5l-5.6 5.6M10.1 13.9l-5.6 5.6" />
        <circle cx="12" cy="12" r="2" strokeWidth={1.4} />
      </>
    ),
    timeline: (
      <>
        <path d="M12 2v20" strokeWidth={1.2} />
        <g fill="currentColor" stroke="none">
          <circle cx="12" cy="5.5" r="1.9" />
          <circle cx="12" cy="12" r="1.9" opacity={0.75} />
          <circle cx="12" cy="18.5" r="1.9" opacity={0.5} />
        </g>
      </>
    ),
    quotes: (
      <g strokeWidth={1.4}>
        <path d={cloudCurl} />
        <path d={cloudCurl} transform="translate(10)" />
      </g>
    ),
    speakers: (
      <>
        <circle cx="8.3" cy="7.3" r="2.8" />
        <circle cx="17" cy="8.8" r="2.3" />
        <path d="M2.5 19c.3-4 2.4-6 5.8-6s5.5 2 5.8 6" strokeWidth={1.5} />
        <path d="M17 14c2.8 0 4.3 1.5 4.5 4.7" strokeWidth={1.4} />
      </>
    ),
    full_content: (
      <>
        <path d="M4.8 2.8h14.4v18.4H4.8Z" />
        <path d="M4.8 9h14.4M4.8 15h14.4" strokeWidth={1.2} />
      </>
    ),
  },
};

/**
 * The file glyph uses the page as it is, and the note glyph adds two lines at y 12.5 and 16.5,
 * below the fold that ends at 7.8. Moving the fold or the edges affects both.
 */
const foldedPage = (
  <>
    <path d="M14 2.8H5v18.4h14V7.8Z" />
    <path d="M14 2.8v5h5" strokeWidth={1.3} />
  </>
);

/**
 * Unlike the section frame, this one carries no size; momentIcon receives 15 or 14 beside the set.
 * Both arcs of the feed glyph are quarter circles about (3.8, 20.2), with radius 9 and 15.7, so
 * the distance between them stays even.
 */
export const dunhuangMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { ...chisel, strokeWidth: 1.6 },
  drawings: {
    conversation: (
      <>
        <path d="M2.5 3.5h14v10H8l-3.5 3v-3h-2Z" />
        <path d="M19 8.5h2.5v9h-2v3l-3.5-3h-6" strokeWidth={1.3} />
      </>
    ),
    note: (
      <>
        {foldedPage}
        <path d="M8.3 12.5h7.4M8.3 16.5h7.4" strokeWidth={1.3} />
      </>
    ),
    image: (
      <>
        <rect x="2.8" y="4" width="18.4" height="16" rx="1.4" />
        <path d="m3 17 5.5-6 3.5 3.7 2.5-2.2L21 17" strokeWidth={1.3} />
        <circle cx="16.2" cy="8.2" r="1.3" strokeWidth={1.3} />
      </>
    ),
    file: foldedPage,
    link: (
      <path d="M10 13.8a4 4 0 0 0 5.8.2l4-4a4 4 0 0 0-5.8-5.8l-1.7 1.7M14 10.2a4 4 0 0 0-5.8-.2l-4 4A4 4 0 0 0 10 19.8l1.7-1.7" />
    ),
    feed: (
      <>
        <circle cx="5.5" cy="18.5" r="2" />
        <path d="M3.8 11.2a9 9 0 0 1 9 9M3.8 4.5a15.7 15.7 0 0 1 15.7 15.7" />
      </>
    ),
    reflection: lotus,
  },
};

/**
 * Not exported: other modules get these icons through DunhuangNavGlyph.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { ...chisel, strokeWidth: 1.6 },
  drawings: {
    record: (
      <>
        <path d="M10.2 5a1.8 1.8 0 1 1 3.6 0" />
        <path d="M4.8 18.3c1.7-1 2.2-2.6 2.2-5V10c0-3.2 1.8-5 5-5s5 1.8 5 5v3.3c0 2.4.5 4 2.2 5Z" />
        <path d="M7 14h10" strokeWidth={1.3} />
        <path d="M9.5 20.5a3.4 3.4 0 0 0 5 0" />
      </>
    ),
    timeline: (
      <>
        <path d="M6.5 2.8h13v18.4h-13Z" />
        <path d="M10 8h6M10 12h6M10 16h3" strokeWidth={1.3} />
        <path d="M6.5 4c-3-1-5.2.8-4.3 3 .7 1.6 3 1 2.5-.6" strokeWidth={1.2} />
      </>
    ),
    chat: (
      <path d="M2.5 20.5c3.5.3 5.5-.5 6.5-2.5h8.3c2.5 0 4.2-1.7 4.2-4s-1.7-3.9-3.8-3.9c.3-3.7-2.3-6.6-5.7-6.6-3 0-5.2 2-5.7 4.8C4 8.2 2.5 9.9 2.5 12.5c0 2.8 2 5.5 5 5.5M17.7 10.1c-1.8 0-3 1.2-3 2.6 0 2 2.6 2.3 2.8.6M6.3 8.3c2.5 0 4 1.4 4 3.2 0 2.3-3.2 2.4-3.2.5" />
    ),
    profile: (
      <>
        <circle cx="12" cy="6" r="3.2" />
        <path d="M6 16.5c.5-3.6 2.7-5.2 6-5.2s5.5 1.6 6 5.2" />
        <path d="M3 21c2.5-1.8 5.5-2.6 9-2.6s6.5.8 9 2.6" strokeWidth={1.3} />
      </>
    ),
  },
};

/**
 * The type leaves out recording, as no drawing here depends on it; navSlots in options.tsx takes
 * that prop off before it passes on the rest. The remaining props go to NavGlyph as they are.
 */
export const DunhuangNavGlyph = (props: Omit<SkinSlots['nav.icon'], 'recording'>) => (
  <NavGlyph className="dh-nav-glyph" of={navGlyphs} {...props} />
);

interface DunhuangLampGlyphProps {
  size?: number;
  /**
   * Fills the small circle at the top. When false, the fill is undefined, so React omits the
   * attribute and the circle inherits its fill from the drawing.
   */
  lit?: boolean;
}

/**
 * Without lit it serves as the plain microphone icon. DunhuangRecordGlyph sets lit for the state
 * 'starting' alone, so a state other than 'starting' and 'recording' shows the unlit lamp.
 */
export const DunhuangLampGlyph = ({ size = 24, lit = false }: DunhuangLampGlyphProps) => (
  <Drawing {...chisel} size={size} strokeWidth={1.6}>
    <circle cx="12" cy="3" r="1.5" strokeWidth={1.3} fill={lit ? 'currentColor' : undefined} />
    <path d="M8.8 6.8h6.4M10.2 6.8v2c0 1.4-4.2 2.2-4.2 5.2 0 2.6 2.5 4.2 6 4.2s6-1.6 6-4.2c0-3-4.2-3.8-4.2-5.2v-2" />
    <path d="M7.5 20.5h9M9.5 22.8h5" strokeWidth={1.3} />
  </Drawing>
);

/** Draws the record button: a lamp that lights up when a recording starts, and a square during the recording. */
export const DunhuangRecordGlyph = ({ state }: SkinSlots['record.button']) => (
  <span className="vl-ic" aria-hidden>
    {state === 'recording' ? (
      <Drawing size={26} fill="currentColor">
        <rect x="7.4" y="7.4" width="9.2" height="9.2" rx="1.6" />
        <path
          d="M12 7.4V5M12 16.6V19M7.4 12H5M16.6 12H19"
          stroke="currentColor"
          strokeWidth={1.4}
        />
      </Drawing>
    ) : (
      <DunhuangLampGlyph size={26} lit={state === 'starting'} />
    )}
  </span>
);
