/*
 * Draws a titled block whose open state lives in the shared layout store, so it outlasts the
 * component. The title button toggles the id there, and the store's change renders the section
 * again.
 */
import type { ReactNode } from 'react';
import type { ShellSection } from '../layout/prefs.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { OpenChevron } from './OpenChevron.tsx';

interface SidebarSectionProps {
  id: ShellSection;
  title: string;
  /**
   * Stands beside the title button, not inside it, so its buttons don't toggle the section and
   * remain while it is collapsed.
   */
  actions: ReactNode;
  /** Whether the section has no items yet. */
  empty: boolean;
  children: ReactNode;
}

/** Shows a section of the sidebar. A click on its title collapses it. */
export function SidebarSection({ id, title, actions, empty, children }: SidebarSectionProps) {
  // The store lists collapsed sections, so an id it has never seen counts as open.
  const open = useShellLayoutStore((layout) => !layout.collapsedSections.includes(id));
  const { toggleSection } = useShellLayoutStore.getState();
  // Links the button to the body, so ids must be unique on the page.
  const bodyId = `vl-shell-section-${id}`;
  return (
    <section data-empty={empty || undefined} className="flex flex-col">
      <div className="flex h-8 items-center gap-1 pointer-coarse:h-11">
        <button
          type="button"
          aria-expanded={open}
          aria-controls={bodyId}
          className="flex h-7 min-w-0 pointer-coarse:h-11 items-center gap-1 rounded-sm px-2 text-xs font-medium text-muted transition-colors hover:text-ink"
          onClick={() => toggleSection(id)}
        >
          <span className="truncate">{title}</span>
          <OpenChevron open={open} />
        </button>
        <span className="mr-1 ml-auto flex shrink-0 items-center">{actions}</span>
      </div>
      {open && <div id={bodyId}>{children}</div>}
    </section>
  );
}
