import { Spinner } from '#ui/base/Spinner.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';

interface PauseGlyphProps {
  paused: boolean;
  resuming: boolean;
  size?: number;
}

/** What the button that pauses and continues will do next. */
export const PauseGlyph = ({ paused, resuming, size = 16 }: PauseGlyphProps) =>
  paused && resuming ? <Spinner size={size} /> : <PlaybackGlyph playing={!paused} size={size} />;
