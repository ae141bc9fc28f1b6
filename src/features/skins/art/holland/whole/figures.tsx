/*
 * Draws the larger pictures of this skin, for the record button, the processing step, the sign-in
 * page and the assistant. Each one lays down flat colours first and then draws thick black lines
 * over them, which cover the seams between the colours. The companion and the avatar react to
 * their state only by choosing other fills, so their lines stay in place.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../../shared/Drawing.tsx';
import { Figure } from '../../shared/Figure.tsx';
import { black, blocks, blue, red, white, yellow } from '../blocks.tsx';

/** Draws an abstract painting beside the record button. Two of its colours change places when a recording starts. */
export function CompositionCompanion({ state }: SkinSlots['record.idle.companion']) {
  // Every state except 'starting' gets red in the upper block and yellow in the lower one.
  const [upper, lower] = state === 'starting' ? [yellow, red] : [red, yellow];
  return (
    <Figure className="dsj-figure dsj-composition">
      <Drawing box="120 160">
        {blocks(
          [white, 12, 12, 96, 136],
          [upper, 12, 12, 44, 52],
          [blue, 56, 12, 52, 28],
          [lower, 12, 64, 26, 84],
          [white, 68, 100, 40, 48],
        )}
        <path
          d="M56 12v136M84 12v136M12 40h96M12 64h96M38 64v84M12 12h96v136H12Z"
          stroke={black}
          strokeWidth={6}
        />
      </Drawing>
    </Figure>
  );
}

/** Draws three blocks with an animation, shown while a recording is processed. */
export const HollandBlockGrid = ({ size = 96 }) => (
  <Figure className="dsj-figure dsj-metro" size={size}>
    <Drawing box="96 96">
      <rect x="3" y="3" width="90" height="90" fill={white} />
      <rect className="dsj-metro__a" x="3" y="3" width="45" height="45" fill={red} />
      <rect className="dsj-metro__b" x="48" y="3" width="45" height="45" fill={blue} />
      <rect className="dsj-metro__c" x="3" y="48" width="90" height="45" fill={yellow} />
      <path d="M48 3v90M3 48h90M3 3h90v90H3Z" stroke={black} strokeWidth={6} />
    </Drawing>
  </Figure>
);

/**
 * The coloured blocks end where black lines run. Red, for example, fills 12 to 88 in both
 * directions, and the path has lines at x 88 and y 88 that cover 3.5 units on either side. A block
 * and its lines have to move together.
 */
export const HollandComposition = ({ size = 140 }) => (
  <Figure className="dsj-figure" size={size}>
    <Drawing box="140 140">
      {blocks(
        [white, 12, 12, 116, 116],
        [red, 12, 12, 76, 76],
        [white, 88, 12, 40, 36],
        [yellow, 88, 48, 40, 40],
        [blue, 12, 88, 44, 40],
      )}
      <path
        d="M88 12v116M12 88h116M56 88v40M12 48h116M12 12h116v116H12Z"
        stroke={black}
        strokeWidth={7}
      />
    </Drawing>
  </Figure>
);

/** Draws the assistant as a block that changes its colour while the assistant speaks. */
export const HollandAssistantAvatar = ({
  size = 28,
  speaking,
}: SkinSlots['chat.assistant.avatar']) => (
  <Figure className="dsj-figure" size={size}>
    <Drawing box="28 28">
      {blocks([speaking ? yellow : red, 0, 0, 28, 28])}
      <rect x="1.5" y="1.5" width="25" height="25" stroke={black} strokeWidth={3} />
    </Drawing>
  </Figure>
);
