import { type ReactNode, useEffect, useRef } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import type { NavItem } from './navItems.ts';
import '../recordings/recordingWave.css';

export interface NavIconProps {
  item: NavItem['key'];
  active: boolean;
  variant: 'sidebar' | 'mobile';
  /** Whether the icon of the record page shows that a recording is running. */
  recording?: boolean;
  /** The default icon. A skin may replace it. */
  children: ReactNode;
}

const hop = [
  { transform: 'none' },
  { transform: 'translateY(-2px) scale(1.16)' },
  { transform: 'none' },
];

/** Shows the icon of a navigation entry. The icon jumps when its entry becomes the current one. */
export function NavIcon({ item, active, variant, recording = false, children }: NavIconProps) {
  const holder = useRef<HTMLSpanElement>(null);
  const wasActive = useRef(active);
  const still = useReducedMotion();
  useEffect(() => {
    if (active && !wasActive.current && !still) holder.current!.animate(hop, 280);
    wasActive.current = active;
  }, [active, still]);

  const wave = (
    <AudioLinesIcon className="vl-nav-recording-wave" data-variant={variant} strokeWidth={2.2} />
  );
  return (
    <span ref={holder} className="vl-nav-icon grid place-items-center" aria-hidden>
      <SkinSlot
        name="nav.icon"
        item={item}
        active={active}
        variant={variant}
        recording={recording}
        fallback={item === 'record' && recording ? wave : children}
      />
    </span>
  );
}
