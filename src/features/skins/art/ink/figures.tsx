/*
 * Draws the ink pictures: seals, an inkstone, a spreading drop, a hanging scroll and the sheets
 * for empty pages. Each exported component puts a `Drawing` into a `Figure`, and a state changes
 * it only through a class name or an extra shape. Classes such as `ik-torn` and `ik-carved` appear
 * in several pictures, so a change to their styles reaches all of these.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import type { EmptyPage, EmptyPageInputs } from '../shared/emptyPages.tsx';
import { Figure } from '../shared/Figure.tsx';
import { paint } from '../shared/paint.ts';

/**
 * Colours the seals and also the top of the ink stick, so these accents change together.
 */
const cinnabar = paint('--ik-cinnabar');
/**
 * A weaker form of `mark` for thin lines, such as the ground line on the scroll and the symbols on
 * an empty sheet.
 */
const faintInk = paint('--ik-mark', 0.42);
const mark = paint('--ik-mark');
/**
 * Spread into the rectangles of the scroll and of the empty sheet, which keeps their fill and edge
 * the same.
 */
const paper = { fill: paint('--vl-panel'), stroke: paint('--vl-line', 0.55), strokeWidth: 1 };

interface InkSealProps {
  size?: number;
  /**
   * Adds a second circle with an opacity of 0.35 on top of the finished seal. Only the seal of the
   * assistant sets it.
   */
  wet?: boolean;
}

/** Draws the print of a round seal. While `wet` is set, its ink spreads into the paper. */
const InkSeal = ({ size = 28, wet = false }: InkSealProps) => (
  <Drawing size={size} box="32 32">
    <circle className="ik-carved" cx="16" cy="16" r="15" fill={cinnabar} />
    <path
      d="M8.8 8.5 23.2 8l-.6 7.7-13.1.3Zm2.3 1.9.3 3.5 9.3-.2.2-3.6ZM14.9 4.8l2.1.7c.1 10-1.2 17-8.7 20.7l-.8-1C13 21.5 14.9 15.7 14.9 4.8ZM10.4 17.9l1.4-1c3 3.6 7 6 13 7l-2.6 2.5c-5.2-1-9.1-4-11.8-8.5Z"
      fill={paint('--ik-seal-face')}
    />
    {wet && <circle className="ik-washed" cx="16" cy="16" r="15" fill={cinnabar} opacity={0.35} />}
  </Drawing>
);

/**
 * The size goes to the figure and to the seal. The seal has its own default of 28, so without the
 * second `size` it would not match a figure of 32.
 */
export const InkBrandSeal = ({ size = 32 }) => (
  <Figure className="ik-figure" size={size}>
    <InkSeal size={size} />
  </Figure>
);

/**
 * All inputs are optional, so the seal can also be drawn without a chat, and then it has a size of
 * 28 and is at rest. `speaking` has two effects that belong together: the class on the figure and
 * the wet ink inside the seal.
 */
export const InkAssistantSeal = ({
  size = 28,
  speaking = false,
}: Partial<SkinSlots['chat.assistant.avatar']>) => (
  <Figure className={cn('ik-figure', speaking && 'ik-seal-speaking')} size={size}>
    <InkSeal size={size} wet={speaking} />
  </Figure>
);

/** Draws an inkstone beside the record button. An ink stick moves on the stone when a recording starts. */
export const InkStoneCompanion = ({ state }: SkinSlots['record.idle.companion']) => (
  <Figure className={cn('ik-figure ik-inkstone', state === 'starting' && 'is-grinding')}>
    <Drawing box="120 120" fill={mark}>
      <ellipse className="ik-torn" cx="60" cy="92" rx="42" ry="19" opacity={0.14} />
      <path
        d="M14 84a46 23 0 1 0 92 0 46 23 0 1 0-92 0Zm9-2a37 17 0 1 1 74 0 37 17 0 1 1-74 0Z"
        fillRule="evenodd"
        opacity={0.55}
      />
      {/* Don't use `ik-washed` here, because that filter would make the ink look like a heap. */}
      <ellipse className="ik-inkstone__pool ik-torn" cx="60" cy="83" rx="30" ry="13" />
      <g className="ik-inkstone__stick">
        <g transform="rotate(-24 88 80)">
          <rect x="84.5" y="32" width="7" height="40" rx="3" opacity={0.72} />
          <path d="M84.5 69h7L88 80Z" />
          <rect x="84.5" y="28" width="7" height="7" rx="1.5" fill={cinnabar} />
        </g>
      </g>
    </Drawing>
  </Figure>
);

/** Draws a spreading drop of ink, shown while a recording is processed. */
export const InkBloom = ({ size = 96 }) => (
  <Figure className="ik-figure ik-bloom" size={size}>
    <Drawing box="96 96" fill={mark}>
      <circle className="ik-bloom__halo ik-washed" cx="48" cy="48" r="30" opacity={0.16} />
      <circle className="ik-bloom__core ik-washed" cx="48" cy="48" r="15" />
    </Drawing>
  </Figure>
);

/** Draws a landscape on a hanging scroll, for the sign-in page. */
export const InkScroll = ({ size = 140 }) => (
  <Figure className="ik-figure" size={size} height={1.25 * size}>
    <Drawing box="144 180" fill={mark}>
      <rect className="ik-torn" x="20" y="12" width="104" height="156" {...paper} />
      <path
        d="M15 6h114a3 3 0 0 1 0 6H15a3 3 0 0 1 0-6ZM15 168h114a3 3 0 0 1 0 6H15a3 3 0 0 1 0-6Z"
        opacity={0.62}
      />
      <path
        className="ik-brushed"
        d="M26 112c9-10 13-27 19-42 5-12 10-22 15-22s7 11 12 17 7 3 10 14c4 13 11 24 20 33Z"
        opacity={0.68}
      />
      <path
        className="ik-brushed"
        d="M76 112c5-6 9-17 15-24 4-5 8-2 11 3 4 8 8 15 16 21Z"
        opacity={0.34}
      />
      <path d="M28 116q44-3 88 0" fill="none" stroke={faintInk} strokeWidth={1.4} />
      <path d="M45 130c7 3.5 17 3 28-3.5-2 6.5-6 9.5-13 9.5s-13-2-15-6Z" opacity={0.6} />
      <rect className="ik-carved" x="98" y="144" width="14" height="14" fill={cinnabar} />
    </Drawing>
  </Figure>
);

/**
 * The `Record` type requires a symbol for every kind of empty page, so a new kind doesn't compile
 * until it has one. The symbols inherit their stroke colour and round ends from the group in
 * `InkEmptySheet` and mostly set just a width. The filled circles turn the stroke off, because the
 * inherited one would make them larger. Coordinates belong to the box of 104, in which the paper
 * covers 14 to 90 across and 12 to 92 down.
 */
const sketches: Record<EmptyPage, ReactNode> = {
  timeline: (
    <>
      <path d="M30 28v46" stroke={paint('--ik-mark', 0.5)} strokeWidth={2} />
      <circle cx="30" cy="37" r="3" fill={paint('--ik-mark', 0.5)} stroke="none" />
      <circle cx="30" cy="57" r="3" fill={paint('--ik-mark', 0.3)} stroke="none" />
      <path d="M41 37h34M41 49h34M41 61h18" strokeWidth={1.6} />
    </>
  ),
  chat: (
    <>
      <path
        d="M35 28h34a7 7 0 0 1 7 7v17a7 7 0 0 1-7 7H46l-12 10 1-10a7 7 0 0 1-7-7V35a7 7 0 0 1 7-7Z"
        strokeWidth={1.8}
      />
      <path d="M38 43.5h28" strokeWidth={1.6} />
    </>
  ),
  profile: (
    <g strokeWidth={1.8}>
      <rect x="27" y="22" width="50" height="54" />
      <circle cx="52" cy="42" r="10" />
      <path d="M34 72c2-10 9-14 18-14s16 4 18 14" />
    </g>
  ),
  generic: <path d="M30 36h44M30 49h44M30 62h22" strokeWidth={1.6} />,
};

/** Draws a sheet of paper with a symbol for the page, for pages without content. */
export const InkEmptySheet = ({ page, size = 108 }: EmptyPageInputs) => (
  <Figure className="ik-figure" size={size}>
    <Drawing box="104 104">
      <rect className="ik-torn" x="14" y="12" width="76" height="80" {...paper} />
      <g stroke={faintInk} strokeLinecap="round" strokeLinejoin="round">
        {sketches[page]}
      </g>
      <rect
        className="ik-carved"
        x="71"
        y="75"
        width="11"
        height="11"
        fill={cinnabar}
        opacity={0.5}
      />
    </Drawing>
  </Figure>
);
