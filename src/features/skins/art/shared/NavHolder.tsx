import type { ReactNode } from 'react';
import type { SkinSlots } from '#ui/slots/slots.ts';

interface NavHolderProps extends Omit<SkinSlots['nav.icon'], 'item'> {
  className: string;
  children: ReactNode;
}

/** Tells the skin's styles how a navigation entry stands, so that they can dress its glyph. */
export const NavHolder = ({
  className,
  active,
  variant = 'sidebar',
  recording,
  children,
}: NavHolderProps) => (
  <span
    className={className}
    data-variant={variant}
    data-active={active || undefined}
    data-recording={recording || undefined}
    aria-hidden
  >
    {children}
  </span>
);
