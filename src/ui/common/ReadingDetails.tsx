/*
 * Uses the native `details` element, so the browser handles opening and the keyboard without React
 * state. The children are rendered even while collapsed.
 */
import type { ReactNode } from 'react';
import { ChevronDownIcon } from '#ui/icons/icons.ts';

/** Additional text that the user can expand. */
export function ReadingDetails({ label, children }: { label: ReactNode; children: ReactNode }) {
  return (
    <details className="vl-u2-reading-details">
      <summary>
        {label}
        <ChevronDownIcon size={14} />
      </summary>
      <div className="vl-u2-reading-details__content">{children}</div>
    </details>
  );
}
