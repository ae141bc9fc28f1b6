import { Spinner } from '#ui/base/Spinner.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';

interface PauseGlyphProps {
  paused: boolean;
  resuming: boolean;
}

/**
 * Shows whether the button will pause the recording or continue it. While the recording is about to continue, shows a
 * spinner.
 */
export const PauseGlyph = ({ paused, resuming }: PauseGlyphProps) =>
  paused && resuming ? <Spinner size={16} /> : <PlaybackGlyph playing={!paused} size={16} />;
