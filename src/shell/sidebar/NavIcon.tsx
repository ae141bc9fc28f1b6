import '#unbuilt.ts';
import type { ReactNode } from 'react';
import type { NavItem } from './navItems.tsx';

export interface NavIconProps {
  item: NavItem['key'];
  active: boolean;
  variant: 'sidebar' | 'mobile';
  /** Shows the recording on the record entry. */
  recording?: boolean;
  /** The glyph, unless the skin draws its own. */
  children: ReactNode;
}

export const NavIcon = ({ children }: NavIconProps) => <span aria-hidden>{children}</span>;
