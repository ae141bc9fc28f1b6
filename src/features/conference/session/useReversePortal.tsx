import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';

function PartPlace({ element }: { element: HTMLElement }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => place.current!.append(element), [element]);
  return <div ref={place} className="contents" />;
}

/**
 * Keeps a part of a page, with all that is open and running in it, while what stands around it is drawn anew. It is seen
 * where `place` stands; `part` is drawn where nothing changes.
 */
export function useReversePortal(content: ReactNode): { place: ReactNode; part: ReactNode } {
  const [element] = useState(() => {
    const made = document.createElement('div');
    made.className = 'contents';
    return made;
  });
  return { place: <PartPlace element={element} />, part: createPortal(content, element) };
}
