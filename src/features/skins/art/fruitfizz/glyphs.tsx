/*
 * Supplies the small icons of the skin: two sets of drawings keyed by kind, a bottle, the record
 * button and the fruit navigation. A set keeps shared stroke props in its frame and the shapes in
 * drawings, so a shape states a width just where it differs. The record button goes from a still
 * bottle to a fizzing one and then to a square, all drawn at size 26, so the change of state
 * doesn't alter its size. The navigation fruits contain no SVG: a class name selects the image.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import type { Glyphs } from '../shared/Glyph.tsx';
import type { DrawnMoment, DrawnSection, NavItem } from '../shared/kinds.ts';
import { paint } from '../shared/paint.ts';

/**
 * Base stroke for both sets and the bottle. The const assertion preserves the literal 'round',
 * which the typed SVG props require in place of a general string.
 */
const round = { stroke: 'currentColor', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * The risk stroke ends at y 14.8 and, with a round cap of half the width 1.9, reaches 15.75; the
 * dot starts at 18.2, which leaves a clear gap. The question glyph reuses the same element, so
 * moving it affects both.
 */
const dot = <circle cx="12" cy="19.6" r="1.4" fill="currentColor" stroke="none" />;
/**
 * Path data instead of an element, because the quotes glyph needs a second copy shifted by 10,
 * which starts at x 20 instead of 10.
 */
const quote = 'M10 5.5C6.7 6.8 4.5 9.8 4.5 13.9a2.8 2.8 0 1 0 2.8-2.8';

/**
 * Crowded glyphs lower the frame's width of 1.9. The timeline, for example, has three circles of
 * radius 2.6 whose centres lie 7.4 apart. At width 1.6 each reaches 3.4 from its centre, so 0.6
 * stays free between neighbours; at 1.9 it would be 0.3.
 */
export const fruitfizzSummaryGlyphs: Glyphs<DrawnSection> = {
  frame: { ...round, size: 15, strokeWidth: 1.9 },
  drawings: {
    todo: <path d="m4 12.5 5.5 5.5L20 6.5" />,
    decisions: (
      <>
        <circle cx="12" cy="12" r="9.2" />
        <path d="m7.8 12.3 3 3 5.4-6" />
      </>
    ),
    meeting_overview: (
      <>
        <rect x="3" y="3" width="18" height="18" rx="5" />
        <path d="M7.5 9.5h9M7.5 14.5h6" strokeWidth={1.5} />
      </>
    ),
    questions: (
      <>
        <path d="M7.8 8.2a4.3 4.3 0 1 1 6.5 3.7c-1.5.9-2.3 1.7-2.3 3.3" />
        {dot}
      </>
    ),
    knowledge_points: (
      <>
        <path d="M2.8 10.5h18.4l-1.9 7.7a2.6 2.6 0 0 1-2.5 2H7.2a2.6 2.6 0 0 1-2.5-2Z" />
        <path d="m7 10.5 3.2-6.7M17 10.5l-3.2-6.7" strokeWidth={1.4} />
      </>
    ),
    examples: (
      <>
        <circle cx="12" cy="12" r="9.2" />
        <path d="M12 5.5v13M5.5 12h13" strokeWidth={1.2} opacity={0.75} />
      </>
    ),
    risks_issues: (
      <>
        <path d="M12 3.5v11.3" />
        {dot}
      </>
    ),
    conflicts: <path d="m5.5 5.5 13 13M18.5 5.5l-13 13" />,
    timeline: (
      <g strokeWidth={1.6}>
        <circle cx="12" cy="4.6" r="2.6" />
        <circle cx="12" cy="12" r="2.6" />
        <circle cx="12" cy="19.4" r="2.6" />
      </g>
    ),
    quotes: (
      <g strokeWidth={1.6}>
        <path d={quote} />
        <path d={quote} transform="translate(10)" />
      </g>
    ),
    speakers: (
      <>
        <circle cx="8.5" cy="7.8" r="3.7" />
        <circle cx="17.2" cy="9.5" r="2.6" />
        <path
          d="M2 20c.2-4 2.6-6 6.5-6s6.3 2 6.5 6M17.5 14.8c2.8 0 4.4 1.5 4.5 4.4"
          strokeWidth={1.5}
        />
      </>
    ),
    full_content: (
      <>
        <rect x="4.5" y="2.5" width="15" height="19" rx="3.5" />
        <path d="M8.5 8.5h7M8.5 13h7" strokeWidth={1.4} />
      </>
    ),
  },
};

/**
 * The page outlines of note and file are separate paths, with the fold at x 13.8 and 13.5, so a
 * change to one has to be repeated in the other if they should stay alike. The frame has no size;
 * momentIcon is given one beside the set.
 */
export const fruitfizzMomentGlyphs: Glyphs<DrawnMoment> = {
  frame: { ...round, strokeWidth: 1.8 },
  drawings: {
    conversation: (
      <>
        <rect x="2.5" y="3.5" width="13.5" height="10.5" rx="3.4" />
        <path
          d="M8.5 17.3a3.3 3.3 0 0 0 3.2 3.2h6.6a3.3 3.3 0 0 0 3.2-3.3v-4.4a3.3 3.3 0 0 0-2.3-3.1"
          strokeWidth={1.5}
          opacity={0.75}
        />
      </>
    ),
    note: (
      <>
        <path d="M13.8 2.8H7.5a2.7 2.7 0 0 0-2.7 2.7v13a2.7 2.7 0 0 0 2.7 2.7h9a2.7 2.7 0 0 0 2.7-2.7V8.2Z" />
        <path d="M13.8 3v5.2h5.2M8.5 12.8h7M8.5 16.6h4.5" strokeWidth={1.4} />
      </>
    ),
    image: (
      <>
        <rect x="2.8" y="4" width="18.4" height="16" rx="4" />
        <path d="m3.5 17 5-5.5 4 4 3-2.8 4.8 4.3" strokeWidth={1.4} />
        <circle cx="15.8" cy="8.6" r="1.5" fill="currentColor" stroke="none" />
      </>
    ),
    file: (
      <>
        <path
          d="M13.5 2.8h-6A2.7 2.7 0 0 0 4.8 5.5v13a2.7 2.7 0 0 0 2.7 2.7h9a2.7 2.7 0 0 0 2.7-2.7v-10Z"
          strokeWidth={1.7}
        />
        <path d="M13.5 3v5.5h5.5" strokeWidth={1.4} />
      </>
    ),
    link: (
      <path d="M9.8 14.2a4.3 4.3 0 0 0 6.1 0l3.6-3.6a4.3 4.3 0 0 0-6.1-6.1l-1.6 1.6M14.2 9.8a4.3 4.3 0 0 0-6.1 0l-3.6 3.6a4.3 4.3 0 0 0 6.1 6.1l1.6-1.6" />
    ),
    feed: (
      <g strokeWidth={1.5}>
        <circle cx="7.2" cy="16.8" r="4.5" />
        <circle cx="15.4" cy="9.4" r="3" />
        <circle cx="20.2" cy="4" r="1.7" />
      </g>
    ),
    reflection: (
      <>
        <circle cx="12" cy="12" r="9.3" />
        <path
          d="M12 5.5v13M5.5 12h13M7.4 7.4l9.2 9.2M16.6 7.4l-9.2 9.2"
          strokeWidth={1.1}
          opacity={0.7}
        />
      </>
    ),
  },
};

/**
 * Two bubbles inside the bottle are always drawn; fizzing adds two more at x 17.2 and 18.9, to the
 * right of the neck, whose edge is at 14.2. The group switches off the stroke inherited from
 * round, which would make such small circles much larger. SodaButton sets fizzing for the state
 * 'starting', and a state other than that and 'recording' shows the still bottle.
 */
export const SodaBottle = ({ size = 24, fizzing = false }) => (
  <Drawing {...round} size={size} strokeWidth={1.8}>
    <path d="M9.8 2.5h4.4v4.7c0 1.8 3.3 2.8 3.3 6.4v6a2.1 2.1 0 0 1-2.1 2.1H8.6a2.1 2.1 0 0 1-2.1-2.1v-6c0-3.6 3.3-4.6 3.3-6.4Z" />
    <path d="M6.5 13.4h11" strokeWidth={1.4} />
    <g fill="currentColor" stroke="none">
      <circle cx="10.2" cy="18.4" r="1.1" opacity={0.7} />
      <circle cx="13.7" cy="16.7" r="0.9" opacity={0.55} />
      {fizzing && (
        <>
          <circle cx="17.2" cy="5.6" r="0.8" opacity={0.8} />
          <circle cx="18.9" cy="2.7" r="0.7" opacity={0.6} />
        </>
      )}
    </g>
  </Drawing>
);

/** Draws the record button: a bottle that fizzes when a recording starts, and a square during the recording. */
export const SodaButton = ({ state }: SkinSlots['record.button']) => (
  <span className="vl-ic" aria-hidden>
    {state === 'recording' ? (
      <Drawing size={26}>
        <rect x="6.6" y="6.6" width="10.8" height="10.8" rx="3" fill="currentColor" />
        <path
          d="m8.7 10.2 1.5-1.5M8.8 13.2l4.4-4.4"
          stroke={paint('--fz-glass-hi', 0.75)}
          strokeWidth={1.4}
          strokeLinecap="round"
        />
      </Drawing>
    ) : (
      <SodaBottle size={26} fizzing={state === 'starting'} />
    )}
  </span>
);

/**
 * Maps a navigation item to its fruit: chat gives vl-fz-nav--blueberry. The Record type asks for
 * an entry for each NavItem. FruitNav still checks Object.hasOwn at run time, so an unknown item
 * gets no fruit class, where a plain lookup would produce vl-fz-nav--undefined or pick up an
 * inherited property.
 */
const fruits: Record<NavItem, string> = {
  record: 'watermelon',
  timeline: 'lemon',
  chat: 'blueberry',
  profile: 'strawberry',
};

/** Shows a fruit as a navigation icon. `fruitfizz.css` contains the images. */
export const FruitNav = ({ item, active, variant }: SkinSlots['nav.icon']) => (
  <span
    className={cn(
      'vl-fz-nav',
      Object.hasOwn(fruits, item) && `vl-fz-nav--${fruits[item]}`,
      variant === 'mobile' && 'vl-fz-nav--mobile',
      active && 'is-active',
    )}
    aria-hidden
  />
);
