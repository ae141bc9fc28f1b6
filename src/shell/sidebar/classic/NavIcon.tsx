import { type ReactNode, useEffect, useRef } from 'react';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import type { NavItem } from './navItems.ts';
import '../recordings/recordingWave.css';

export interface NavIconProps {
  item: NavItem['key'];
  active: boolean;
  variant: 'sidebar' | 'mobile';
  /** Shows the recording on the record entry. */
  recording?: boolean;
  /** The glyph, unless the skin draws its own. */
  children: ReactNode;
}

const hop = [
  { transform: 'none' },
  { transform: 'translateY(-2px) scale(1.16)' },
  { transform: 'none' },
];

/** Holds the glyph of a navigation entry, which hops when the entry becomes the current one. */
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
