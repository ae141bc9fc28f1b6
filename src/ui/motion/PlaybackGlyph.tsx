import type { IconNodes } from '#ui/morph/icon.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

const pauseShape: IconNodes = [
  ['rect', { x: 14, y: 3, width: 5, height: 18, rx: 1 }],
  ['rect', { x: 5, y: 3, width: 5, height: 18, rx: 1 }],
];

const playShape: IconNodes = [
  [
    'path',
    {
      d: 'M5 5A2 2 0 0 1 8.01 3.27L20.01 10.27A2 2 0 0 1 20.01 13.73L8.01 20.73A2 2 0 0 1 5 19Z',
    },
  ],
];

/** The icon of a play button: the pause symbol while playing, and otherwise the play symbol. */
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
