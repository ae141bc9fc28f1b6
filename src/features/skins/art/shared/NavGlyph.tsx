import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';
import type { NavItem } from './kinds.ts';

interface NavGlyphProps extends Omit<SkinSlots['nav.icon'], 'recording'> {
  className: string;
  of: Glyphs<NavItem>;
}

/** Renders a navigation icon. While its page is open, the icon has the class `is-active`. */
export const NavGlyph = ({ className, of, item, active, variant }: NavGlyphProps) => (
  <span className={cn(className, active && 'is-active')} aria-hidden>
    <Glyph of={of} kind={item} size={variant === 'mobile' ? 19 : 20} />
  </span>
);
