/*
 * Holds the drawings for the sections of a summary, with the line style they share. The table is
 * passed to summaryIcon by chosenParts.tsx and whole/slots.tsx. Several drawings are put together
 * from a paw, a cat head or a tail, which are moved and scaled into place. Paw and head are filled
 * and have no stroke, so scaling them doesn't make any line thinner.
 */
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnSection } from '../shared/kinds.ts';
import { Paw } from './Paw.tsx';

/** Draws the head of a cat, in a box of 24 by 24 units. */
const CatHead = ({ transform }: { transform: string }) => (
  <g transform={transform} fill="currentColor" stroke="none">
    <rect x="4" y="6.5" width="16" height="16" rx="5.4" />
    <path d="M4.3 2.6c.2-1 1.2-1.3 1.9-.6L10 7.4 4 13ZM19.7 2.6c-.2-1-1.2-1.3-1.9-.6L14 7.4l6 5.6Z" />
  </g>
);

/**
 * The conflicts drawing uses this path twice, the second time mirrored by x → 24 - x. The right
 * edge at 10.8 thus becomes a left edge at 13.2. The gap of 2.4 equals the line width there, so
 * the two tails just meet; a wider line would make them overlap.
 */
const curledTail =
  'M2 21.5c6 0 8.8-3.4 8.8-9.2C10.8 6.8 8.6 3 5.4 3 3 3 1.8 5.2 2.6 7.2c.6 1.5 2.6 1.7 3.6.6';

/**
 * In each transform the scale applies first and the translation second, so the offsets are in
 * units of the full box. In quotes, two paws of 24 × 0.5 = 12 units stand side by side, from 0 to
 * 12 and from 12 to 24. In speakers, the small head ends at 20 × 0.5 - 1.6 = 8.4 and the large one
 * begins at 4 × 0.72 + 7 = 9.88, which keeps them apart.
 */
export const doudouSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: {
    size: 19,
    stroke: 'currentColor',
    strokeWidth: 1.9,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  },
  drawings: {
    todo: (
      <>
        <Paw transform="scale(.72)" />
        <path d="m12.4 18.2 3 3 6.2-6.8" strokeWidth={2.4} />
      </>
    ),
    decisions: <Paw transform="translate(2 2) scale(.83)" />,
    meeting_overview: (
      <>
        <circle cx="12" cy="13.8" r="7.8" />
        <path d="M5.6 9.2 5 3l5 3.2M18.4 9.2 19 3l-5 3.2M12 9.6V14l2.9 1.8" />
      </>
    ),
    questions: (
      <>
        <path d="M7.6 8.4a4.4 4.4 0 1 1 6.7 3.8c-1.5.9-2.3 1.7-2.3 3.3" strokeWidth={2.3} />
        <circle cx="12" cy="20" r="1.7" fill="currentColor" stroke="none" />
      </>
    ),
    knowledge_points: (
      <>
        <circle cx="12" cy="12" r="9" />
        <path
          d="M5 6.6c5 .8 10.4 5.6 12 13M3.2 11.6c4 .6 7.8 4 9.2 9.2M9.4 3.6c4.8 1.2 9.4 5.2 11.2 10M20 8c-3.6-.4-6.6.6-9 3"
          strokeWidth={1.5}
        />
      </>
    ),
    examples: (
      <>
        <path
          d="M2.4 12c2.6-4.3 5.8-6.2 8.8-6.2 3.2 0 5.4 2 6.9 4.4L21.6 7v10l-3.5-3.2c-1.5 2.4-3.7 4.4-6.9 4.4-3 0-6.2-1.9-8.8-6.2Z"
          strokeWidth={1.8}
        />
        <circle cx="7.8" cy="11" r="1.4" fill="currentColor" stroke="none" />
      </>
    ),
    risks_issues: (
      <>
        <path
          d="m12 1.8 2.8 3.5 4.4-.5-.5 4.4 3.5 2.8-3.5 2.8.5 4.4-4.4-.5-2.8 3.5-2.8-3.5-4.4.5.5-4.4L1.8 12l3.5-2.8-.5-4.4 4.4.5Z"
          strokeWidth={1.7}
        />
        <path d="M10.4 15c1-1 2.2-1 3.2 0" strokeWidth={1.5} />
        <g fill="currentColor" stroke="none">
          <circle cx="9.3" cy="11" r="1.3" />
          <circle cx="14.7" cy="11" r="1.3" />
        </g>
      </>
    ),
    conflicts: (
      <g strokeWidth={2.4}>
        <path d={curledTail} />
        <path d={curledTail} transform="matrix(-1 0 0 1 24 0)" opacity={0.55} />
      </g>
    ),
    timeline: (
      <>
        <path d="M4 4.5c14-2 17.5 4 8 7.5s-6 9.5 8 7.5" strokeWidth={2.4} />
        <g fill="currentColor" stroke="none">
          <circle cx="4" cy="4.5" r="2.8" />
          <circle cx="12" cy="12" r="2.8" />
          <circle cx="20" cy="19.5" r="2.8" />
        </g>
      </>
    ),
    quotes: (
      <>
        <Paw transform="translate(0 6) scale(.5)" />
        <Paw transform="translate(12 6) scale(.5)" />
      </>
    ),
    speakers: (
      <>
        <CatHead transform="translate(-1.6 9.4) scale(.5)" />
        <CatHead transform="translate(7 2) scale(.72)" />
      </>
    ),
    full_content: (
      <>
        <path
          d="M6 2.8h8.2L19.5 8v11.2a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V4.8a2 2 0 0 1 2-2ZM14 3v3.2A2 2 0 0 0 16 8.2h3.2"
          strokeWidth={1.8}
        />
        <Paw transform="translate(6.2 9.2) scale(.46)" />
      </>
    ),
  },
};
