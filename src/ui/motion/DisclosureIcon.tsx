import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

/** The arrow of an element that expands downwards. The arrow points up while the element is open. */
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
