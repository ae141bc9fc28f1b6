/*
 * Stacks the notifications, the navigation rows and the footer in one `aside`; the caller supplies
 * the content of all three, and only the children become part of the `nav` landmark.
 */
import '#unbuilt.ts';
import type { ReactNode } from 'react';
import type { SidebarWidth } from './useSidebarWidth.ts';

export interface AppSidebarProps {
  collapsed: boolean;
  onToggle: () => void;
  notifications: ReactNode;
  footer: ReactNode;
  resize: SidebarWidth;
  className?: string;
  children: ReactNode;
}

/** The column of the classic frame around its rows. */
export const AppSidebar = ({ notifications, footer, className, children }: AppSidebarProps) => (
  <aside className={className} aria-label="Vorlane">
    {notifications}
    <nav>{children}</nav>
    {footer}
  </aside>
);
