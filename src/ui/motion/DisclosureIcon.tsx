import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

/** The chevron of something that opens downwards: up while it is open. */
export function DisclosureIcon({
  open,
  size = 14,
  className,
}: {
  open: boolean;
  size?: number;
  className?: string | undefined;
}) {
  return (
    <MorphIcon
      icon={open ? iconShapes.chevronUp : iconShapes.chevronDown}
      size={size}
      className={className}
      reducedMotion="user"
    />
  );
}
