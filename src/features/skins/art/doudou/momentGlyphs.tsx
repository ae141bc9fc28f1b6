/*
 * Holds the drawings for the kinds of moments as ready-made SVG elements, next to the line style
 * they share. The table draws nothing by itself: chosenParts.tsx and whole/slots.tsx pass it to
 * momentIcon, each with its own number. The coordinates of the shapes stay between 0 and 24.
 */
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment } from '../shared/kinds.ts';

/**
 * Shapes set their own attributes where they differ from the frame: finer details use a line of
 * 1.6 instead of 2. Solid parts switch the stroke off, because a line of 2 would enlarge a dot of
 * radius 1.8 to 2.8. In the reflection drawing, each tilted oval consists of two half arcs, since
 * SVG draws nothing for an arc that ends where it starts.
 */
export const doudouMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: {
    size: 14,
    stroke: 'currentColor',
    strokeWidth: 2,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  },
  drawings: {
    conversation: (
      <>
        <path d="M5.2 4h7.6A3.2 3.2 0 0 1 16 7.2v4.6a3.2 3.2 0 0 1-3.2 3.2H8.4l-4 3.4v-3.6A3.2 3.2 0 0 1 2 11.8V7.2A3.2 3.2 0 0 1 5.2 4Z" />
        <path
          d="M19.4 8.8a3.4 3.4 0 0 1 2.6 3.3v3.5a3.4 3.4 0 0 1-2 3.1V21l-3.4-2h-3.2"
          strokeWidth={1.6}
        />
      </>
    ),
    note: (
      <>
        <path d="M6 3h12a2 2 0 0 1 2 2v10l-6 6H6a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2Z" />
        <path d="M20 15h-4a2 2 0 0 0-2 2v4M8 8.2h8M8 12h4" strokeWidth={1.6} />
      </>
    ),
    image: (
      <>
        <rect x="2.5" y="4" width="19" height="16" rx="4.5" />
        <path d="M3.4 17c3-4.8 5.6-5 8.2-1.6 2.4-2.4 5.6-2.8 9 .8" strokeWidth={1.6} />
        <circle cx="16.4" cy="8.8" r="1.8" fill="currentColor" stroke="none" />
      </>
    ),
    file: (
      <path d="M3 7.4A2.4 2.4 0 0 1 5.4 5h3.4l2.6 2.8h7.2A2.4 2.4 0 0 1 21 10.2v6.9a2.4 2.4 0 0 1-2.4 2.4H5.4A2.4 2.4 0 0 1 3 17.1Z" />
    ),
    link: (
      <>
        <circle cx="8.4" cy="12" r="5.4" />
        <circle cx="15.6" cy="12" r="5.4" />
      </>
    ),
    feed: (
      <>
        <circle cx="5.6" cy="18.4" r="2.3" fill="currentColor" stroke="none" />
        <path d="M4 11.2a8.8 8.8 0 0 1 8.8 8.8M4 4.4A15.6 15.6 0 0 1 19.6 20" />
      </>
    ),
    reflection: (
      <path
        d="M12 11c4 0 8 3.7 8 7.2 0 2.5-2 3.5-4.3 3.1-1.4-.2-2.5-.4-3.7-.4s-2.3.2-3.7.4C6 21.7 4 20.7 4 18.2 4 14.7 8 11 12 11ZM5.42 6.38a2.2 3.2-8 1 0 4.36-.62a2.2 3.2-8 1 0-4.36.62ZM14.22 5.76a2.2 3.2 8 1 0 4.36.62a2.2 3.2 8 1 0-4.36-.62Z"
        fill="currentColor"
        stroke="none"
      />
    ),
  },
};
