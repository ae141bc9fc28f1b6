/*
 * Lays out a title above a wrapping row of small, muted details; a long title breaks inside words
 * instead of overflowing the pane.
 */
import type { ReactNode } from 'react';

interface ReviewHeaderProps {
  title: string;
  /** Details about the item, shown below its title. */
  children: ReactNode;
}

export const ReviewHeader = ({ title, children }: ReviewHeaderProps) => (
  <header className="flex flex-col gap-1 px-5 pt-5 pb-4">
    <h2 className="text-base font-semibold wrap-anywhere">{title}</h2>
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 text-xs text-muted">{children}</div>
  </header>
);
