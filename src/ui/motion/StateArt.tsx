import type { StateArtKind, StateArtSize } from './stateArt.ts';

export interface StateArtProps {
  kind: StateArtKind;
  size?: StateArtSize;
  className?: string | undefined;
}

/** The small illustration of an empty, failed or waiting view. */
export function StateArt({ kind, size = 'md', className = '' }: StateArtProps) {
  return (
    <div
      className={`vl-state-art vl-state-art--${size} ${className}`}
      data-kind={kind}
      aria-hidden
    />
  );
}
