import { useEffect, useState } from 'react';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import { sectionIds } from './sections.ts';

/** How far below the top of the window, in pixels, a section counts as reached. */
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

/** The section that the reader is in. */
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
