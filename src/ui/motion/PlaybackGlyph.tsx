import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import { pauseShape, playShape } from './playbackShapes.ts';

/** The glyph of a player's button: pause while it plays, play while it doesn't. */
export function PlaybackGlyph({ playing, size = 18 }: { playing: boolean; size?: number }) {
  return (
    <MorphIcon
      icon={playing ? pauseShape : playShape}
      size={size}
      strokeWidth={2.4}
      reducedMotion="user"
    />
  );
}
