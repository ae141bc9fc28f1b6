import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import type { IconNodes } from '#ui/morph/icon.ts';

const up: IconNodes = [['path', { d: 'M18 15l-6-6-6 6' }]];
const down: IconNodes = [['path', { d: 'M6 9l6 6 6-6' }]];

/** The chevron of something that opens downwards: up while it is open. */
export function DisclosureIcon({
  open,
  size = 14,
  className,
}: {
  open: boolean;
  size?: number;
  className?: string;
}) {
  return (
    <MorphIcon icon={open ? up : down} size={size} className={className} reducedMotion="user" />
  );
}
