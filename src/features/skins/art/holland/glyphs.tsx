/*
 * Draws the icons, the record button, the brand mark and the panel for empty pages from flat
 * rectangles. Each table joins a `frame`, which holds common settings, with one drawing for each
 * kind. The drawings are built when the module loads, so later renders reuse the same elements.
 * Blocks in `ink` follow the colour of the surrounding text, while the other colours come from the
 * palette of the skin.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Glyph, type Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { black, blocks, blue, ink, red, white, yellow } from './blocks.tsx';

/**
 * The order inside a drawing matters. In `examples` the blue block covers 8 to 16 in both
 * directions and lies on an ink block from 2 to 22, so it would be hidden if it came first.
 */
export const hollandSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { size: 15 },
  drawings: {
    todo: blocks([yellow, 2, 2, 20, 20], [ink, 5, 12, 6, 6], [ink, 13, 6, 6, 6]),
    decisions: blocks([red, 4, 4, 16, 16]),
    meeting_overview: blocks([ink, 2, 3, 20, 4], [blue, 2, 10, 20, 4], [ink, 2, 17, 20, 4]),
    questions: blocks([blue, 3, 3, 18, 8], [ink, 3, 14, 8, 7]),
    knowledge_points: blocks([ink, 2, 3, 6, 18], [yellow, 10, 3, 6, 18], [ink, 18, 3, 4, 18]),
    examples: blocks([ink, 2, 2, 20, 20], [blue, 8, 8, 8, 8]),
    risks_issues: blocks([red, 9, 2, 6, 13], [red, 9, 17, 6, 5]),
    conflicts: blocks([red, 2, 3, 8, 18], [yellow, 14, 3, 8, 18]),
    timeline: blocks(
      [ink, 3, 2, 4, 20],
      [ink, 7, 3, 14, 4],
      [yellow, 7, 10, 14, 4],
      [ink, 7, 17, 14, 4],
    ),
    quotes: blocks(
      [ink, 2, 5, 8, 8],
      [ink, 2, 13, 4, 5],
      [yellow, 13, 5, 8, 8],
      [ink, 13, 13, 4, 5],
    ),
    speakers: blocks([ink, 3, 3, 8, 18], [blue, 13, 9, 8, 12]),
    full_content: blocks(
      [ink, 2, 2, 20, 20],
      [blue, 5, 5, 14, 3],
      [yellow, 5, 10.5, 14, 3],
      [red, 5, 16, 8, 3],
    ),
  },
};

/** A sheet of paper. The dark edge keeps the sheet visible on a white page. */
const sheet = [
  [ink, 4, 2, 16, 20],
  [white, 6, 4, 12, 16],
] as const;

/**
 * Used for the conversation moment and for the chat entry of the navigation, so a change here
 * alters both.
 */
const speech = blocks([blue, 2, 4, 20, 12], [ink, 5, 16, 5, 5]);

/**
 * `note` and `file` begin with the two blocks of `sheet`. The white block is 2 units smaller on
 * each side, which leaves an ink edge of 2 units.
 */
export const hollandMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: {},
  drawings: {
    conversation: speech,
    note: blocks(...sheet, [ink, 8, 8, 8, 2], [ink, 8, 13, 5, 2]),
    image: blocks([yellow, 2, 3, 20, 18], [ink, 5, 12, 7, 6]),
    file: blocks(...sheet, [red, 6, 4, 12, 5]),
    link: blocks([blue, 2, 9, 9, 6], [yellow, 13, 9, 9, 6]),
    feed: blocks([red, 3, 3, 6, 6], [blue, 13, 3, 8, 18], [yellow, 3, 12, 7, 9]),
    reflection: blocks([ink, 3, 3, 18, 18], [white, 5, 5, 14, 14], [blue, 5, 5, 7, 7]),
  },
};

/**
 * The rows of `timeline` start at 3, 10 and 17 and are 4 high, so 3 units stay free between them.
 */
const navGlyphs: Glyphs<NavItem> = {
  frame: { size: 20 },
  drawings: {
    record: blocks([red, 8, 2, 8, 11], [ink, 4, 15, 16, 3], [ink, 10.5, 18, 3, 4]),
    timeline: blocks(
      [blue, 2, 3, 4, 4],
      [ink, 9, 3, 13, 4],
      [yellow, 2, 10, 4, 4],
      [ink, 9, 10, 13, 4],
      [red, 2, 17, 4, 4],
      [ink, 9, 17, 13, 4],
    ),
    chat: speech,
    profile: blocks([yellow, 8, 2, 8, 9], [ink, 3, 13, 18, 9]),
  },
};

/**
 * Reads only `item`, so it draws the same blocks in every state of the entry.
 */
export const HollandNavGlyph = ({ item }: { item: NavItem }) => (
  <Glyph of={navGlyphs} kind={item} />
);

/**
 * The stem runs from 17 to 20 and touches both the bar above it and the foot below it, so these
 * three blocks have to move together.
 */
const microphone = blocks(
  [red, 8, 1, 8, 11],
  [ink, 4, 14, 16, 3],
  [ink, 10.5, 17, 3, 3],
  [yellow, 6, 20, 12, 3],
);

export const HollandMicGlyph = ({ size = 24 }) => <Drawing size={size}>{microphone}</Drawing>;

/** Draws the record button as four blocks, which join into one block during a recording. */
export const BlockButton = ({ state }: SkinSlots['record.button']) => (
  <span
    className={cn(
      'vl-dsj-blocks',
      state !== 'idle' && 'is-live',
      state === 'recording' && 'is-stop',
    )}
    aria-hidden
  >
    <span />
    <span />
    <span />
    <span />
  </span>
);

/** Draws the brand mark as a small abstract painting. */
export const HollandBrandMark = ({ size = 32 }) => (
  <Drawing size={size} box="32 32" stroke={black} strokeWidth={3}>
    <g stroke="none">
      {blocks(
        [white, 0, 0, 32, 32],
        [red, 0, 0, 16, 14],
        [blue, 16, 0, 16, 14],
        [yellow, 16, 14, 16, 18],
      )}
    </g>
    <path d="M16 0v32M0 14h32M1.5 1.5h29v29h-29Z" />
  </Drawing>
);

/**
 * The height is half of the width to match the box, so a size of 96 gives a height of 48. The
 * border starts at 1.5, half of its width, so that the edge of the box doesn't cut it off.
 */
export const HollandEmptyPanel = ({ size = 96 }) => (
  <Drawing size={size} height={size / 2} box="96 48" stroke={black} strokeWidth={3}>
    <g stroke="none">{blocks([white, 0, 0, 96, 48], [blue, 0, 0, 28, 48])}</g>
    <path d="M28 0v48M1.5 1.5h93v45h-93Z" />
  </Drawing>
);
