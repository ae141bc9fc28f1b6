/*
 * Draws the larger pictures of the cyber skin as SVG with hard edges and monospaced text. Each
 * drawing works in its own fixed coordinate box, so text and line widths scale along with the size
 * prop. Props for state or speech switch class names and a few fills, and the class names give the
 * stylesheet parts to address, such as the caret and the beam. The terminal's lines are written as
 * string expressions because a bare > is not allowed in JSX text.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../../shared/Drawing.tsx';
import { Figure } from '../../shared/Figure.tsx';
import { paint } from '../../shared/paint.ts';

/**
 * Evaluated once and shared by the figures at full strength. Fainter uses, such as the title bar
 * of the terminal at 0.18, call paint again with a second argument.
 */
const accent = paint('--vl-accent');
const cyan = paint('--cy-cyan');
/**
 * The browser resolves this variable where the text is shown, so a theme can change the font
 * without a new render.
 */
const mono = 'var(--vl-mono)';

/** Draws a command prompt beside the record button. The cursor blinks faster when a recording starts. */
export function CyberPromptCompanion({ state }: SkinSlots['record.idle.companion']) {
  // Decides both the class on the figure and the highlight next to the cursor. The highlight
  // starts at x = 23, where the cursor ends (14 + 9), so the two touch without overlapping. In any
  // state other than 'starting' the highlight is not rendered at all.
  const isArmed = state === 'starting';
  return (
    <Figure className={cn('cy-figure cy-prompt', isArmed && 'is-armed')}>
      <Drawing box="120 120">
        <rect x="0.5" y="0.5" width="119" height="119" stroke={paint('--vl-line', 0.5)} />
        <path d="M1 14V1h13M119 106v13h-13" stroke={accent} strokeWidth={2} />
        <text x="14" y="52" fill={accent} fontFamily={mono} fontSize="9.8" letterSpacing="0.08em">
          rec@vorlane:~$
        </text>
        <rect className="cy-prompt__caret" x="14" y="62" width="9" height="16" fill={accent} />
        {isArmed && <rect x="23" y="62" width="52" height="16" fill={cyan} opacity={0.35} />}
        <rect x="14" y="100" width="92" height="1.6" fill={paint('--vl-accent', 0.35)} />
      </Drawing>
    </Figure>
  );
}

/** Draws a scanner with a moving beam, shown while a recording is processed. */
export const CyberScanner = ({ size = 96 }) => (
  <Figure className="cy-figure cy-scanner" size={size}>
    <Drawing box="96 96">
      <path d="M2 22V2h20M74 2h20v20M94 74v20H74M22 94H2V74" stroke={accent} strokeWidth={2.6} />
      <rect
        x="16"
        y="16"
        width="64"
        height="64"
        stroke={paint('--vl-line')}
        strokeDasharray="3 5"
      />
      <rect className="cy-scanner__beam" x="16" y="16" width="64" height="3" fill={accent} />
    </Drawing>
  </Figure>
);

/** Draws a terminal for the sign-in page. */
export const CyberTerminal = ({ size = 140 }) => (
  <Figure className="cy-figure" size={size}>
    <Drawing box="140 140">
      <rect
        x="8"
        y="14"
        width="124"
        height="90"
        fill={paint('--vl-bg')}
        stroke={accent}
        strokeWidth={2}
      />
      <rect x="9" y="15" width="122" height="14" fill={paint('--vl-accent', 0.18)} />
      <circle cx="17" cy="22" r="2.5" fill={accent} />
      <circle cx="25" cy="22" r="2.5" fill={cyan} />
      <g fill={accent} fontFamily={mono} fontSize="8">
        <text x="16" y="46">
          {'> auth --handshake'}
        </text>
        <text x="16" y="62" opacity={0.7}>
          {'> keyring ok'}
        </text>
        <text x="16" y="78" opacity={0.45}>
          {'> awaiting operator_'}
        </text>
      </g>
      <path d="M16 90h108" stroke={paint('--vl-accent', 0.35)} />
      <rect x="54" y="106" width="32" height="8" fill={paint('--vl-line', 0.4)} />
      <rect x="36" y="116" width="68" height="5" fill={paint('--vl-line', 0.25)} />
    </Drawing>
  </Figure>
);

/** Draws the assistant as a square that lights up while the assistant speaks. */
export const CyberAssistantAvatar = ({
  size = 28,
  speaking,
}: SkinSlots['chat.assistant.avatar']) => (
  <Figure className={cn('cy-figure', speaking && 'cy-blink')} size={size}>
    <Drawing box="28 28">
      <rect
        x="1.5"
        y="1.5"
        width="25"
        height="25"
        fill={paint('--vl-bg')}
        stroke={accent}
        strokeWidth={1.6}
      />
      <path d="M5 9V5h4" stroke={accent} strokeWidth={1.6} />
      <rect x="9" y="9" width="10" height="10" fill={speaking ? accent : paint('--cy-cyan', 0.5)} />
    </Drawing>
  </Figure>
);

/** Draws the brand mark as a level meter. */
export const CyberBrandMark = ({ size = 32 }) => (
  <Figure className="cy-figure" size={size}>
    <Drawing box="32 32" stroke={accent} strokeWidth={2}>
      <rect x="1" y="1" width="30" height="30" rx="3" fill={paint('--vl-bg')} strokeWidth={1.6} />
      <path d="M5 9V5h4" strokeWidth={1.6} />
      <path d="M7 13v6M11.5 9v14M16 6v20M20.5 11v10M25 14v4" />
    </Drawing>
  </Figure>
);

/**
 * The height is half the size to match the box of 96 by 48: a size of 64 gives a height of 32, and
 * the drawing fills it without empty bands. The outline is inset by 1 so that its stroke is not
 * cut off at the edge. The label is anchored at its middle on x = 48, so a different text stays
 * centred, though a much longer one would run over the frame.
 */
export const CyberEmptyPlate = ({ size = 96 }) => (
  <Figure className="cy-figure" size={size} height={size / 2}>
    <Drawing box="96 48">
      <rect
        x="1"
        y="1"
        width="94"
        height="46"
        rx="3"
        stroke={paint('--vl-line')}
        strokeDasharray="4 3"
      />
      <text
        x="48"
        y="28"
        textAnchor="middle"
        fill={paint('--vl-faint')}
        fontFamily={mono}
        fontSize="11"
        letterSpacing="0.14em"
      >
        NO_DATA
      </text>
    </Drawing>
  </Figure>
);
