import type { ReactNode } from 'react';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';

/** Rows that the arrow keys move through. */
export function List({ label, children }: { label: string; children: ReactNode }) {
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its rows
    <ul
      className="vl-u2-list"
      aria-label={label}
      onKeyDown={(event) => handleListKeyNav(event, 'button.vl-u2-row__hit')}
    >
      {children}
    </ul>
  );
}
