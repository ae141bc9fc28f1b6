import { Spinner } from '#ui/base/Spinner.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';

interface PauseGlyphProps {
  paused: boolean;
  resuming: boolean;
}

/** What the button that pauses and continues will do next. */
export const PauseGlyph = ({ paused, resuming }: PauseGlyphProps) =>
  paused && resuming ? <Spinner size={16} /> : <PlaybackGlyph playing={!paused} size={16} />;
