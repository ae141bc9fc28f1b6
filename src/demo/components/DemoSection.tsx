/*
 * Wraps a part of the demo page in a labelled section that links can jump to.
 */
import type { ReactNode } from 'react';
import { pauseWhileHidden } from './pauseWhileHidden.ts';
import { demoSections } from './sections.ts';

interface DemoSectionProps {
  /** An id from `demoSections`. The heading of the section is defined there, too. */
  id: string;
  /**
   * Shown below the heading; when it is missing or empty, no paragraph is rendered.
   */
  hint?: string;
  children: ReactNode;
}

export function DemoSection({ id, hint, children }: DemoSectionProps) {
  // Ties the section to its h2 for assistive technology: 'glass' gives 'glass-heading'.
  const heading = `${id}-heading`;
  // The ref is an imported binding with a stable identity, so React does not detach and attach it
  // again on each render.
  return (
    <section
      ref={pauseWhileHidden}
      id={id}
      aria-labelledby={heading}
      className="grid scroll-mt-6 grid-cols-1 gap-8"
    >
      <header lang="zh-CN">
        <h2 id={heading} className="text-2xl font-semibold">
          {demoSections.find((section) => section.id === id)!.label}
        </h2>
        {hint && <p className="mt-1 text-muted">{hint}</p>}
      </header>
      {children}
    </section>
  );
}
