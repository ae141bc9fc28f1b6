/*
 * Centres a glyph, a title and an optional hint in the free space of a pane. The glyph is hidden
 * from screen readers, so the title must carry the meaning without it.
 */
import type { ReactNode } from 'react';

interface LiveEmptyStateProps {
  glyph: ReactNode;
  title: string;
  hint?: string;
}

/** Shown in a live pane that has no content yet. */
export const LiveEmptyState = ({ glyph, title, hint }: LiveEmptyStateProps) => (
  <div className="flex h-full min-h-40 flex-col items-center justify-center gap-3 p-6 text-center text-balance">
    <span aria-hidden className="grid size-12 place-items-center rounded-full bg-accent-soft">
      {glyph}
    </span>
    <div className="grid gap-1">
      <p className="font-medium">{title}</p>
      {hint && <p className="text-sm text-muted">{hint}</p>}
    </div>
  </div>
);
