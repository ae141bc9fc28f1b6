/*
 * Looks up the glyph, tone and pixel size of a state in shared tables and wraps the glyph in spans
 * whose classes carry the size and tone.
 */
import { cn } from '#ui/base/cn.ts';
import { stateArtTables, type StateArtKind, type StateArtSize } from './stateArt.ts';

export interface StateArtProps {
  kind: StateArtKind;
  size?: StateArtSize;
  className?: string | undefined;
}

/** A small illustration for the state of a view, such as "empty" or "offline". */
export function StateArt({ kind, size = 'md', className }: StateArtProps) {
  // The capital letter matters: JSX would treat a lowercase name as an HTML tag.
  const Glyph = stateArtTables.glyph[kind];
  // A kind with an empty tone gets no tone class.
  const tone = stateArtTables.tone[kind];
  return (
    <span
      className={cn(
        'vl-state-art',
        `vl-state-art--${size}`,
        tone && `vl-state-art--${tone}`,
        className,
      )}
      data-kind={kind}
      aria-hidden
    >
      <span className="vl-state-art__glyph">
        <Glyph
          className="vl-state-art__icon"
          size={stateArtTables.pixels[size]}
          strokeWidth={size === 'sm' ? 2 : 1.6}
        />
      </span>
    </span>
  );
}
