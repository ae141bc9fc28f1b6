import { useEffect, useState } from 'react';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import { sectionIds } from './sections.ts';

/** A section counts as reached when its top is at most this many pixels below the top of the window. */
const ACTIVE_SECTION_OFFSET = 120;

function findActiveSection(): string {
  const { scrollY, innerHeight } = window;
  const atEnd = innerHeight + scrollY >= document.documentElement.scrollHeight - 2;
  if (scrollY > 0 && atEnd) return sectionIds.at(-1)!;
  const reached = sectionIds.findLast((id) => {
    const top = document.getElementById(id)?.getBoundingClientRect().top;
    return top !== undefined && top <= ACTIVE_SECTION_OFFSET;
  });
  return reached ?? sectionIds[0]!;
}

/** Returns the id of the section to which the visitor has scrolled. */
export function useActiveSectionId(): string {
  const [active, setActive] = useState(sectionIds[0]!);
  useEffect(() => {
    const update = () => setActive(findActiveSection());
    const updateSoon = oncePerFrame(update);
    update();
    window.addEventListener('scroll', updateSoon, { passive: true });
    window.addEventListener('resize', updateSoon);
    return () => {
      window.removeEventListener('scroll', updateSoon);
      window.removeEventListener('resize', updateSoon);
      updateSoon.cancel();
    };
  }, []);
  return active;
}
