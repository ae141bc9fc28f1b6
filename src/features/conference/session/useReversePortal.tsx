import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';

function PartPlace({ element }: { element: HTMLElement }) {
  const container = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => container.current!.append(element), [element]);
  return <div ref={container} className="contents" />;
}

/**
 * Keeps the state of `content` while the components around it are replaced. Render `place` where the content should
 * appear, and `part` in a component that stays mounted.
 */
export function useReversePortal(content: ReactNode): { place: ReactNode; part: ReactNode } {
  const [element] = useState(() => {
    const made = document.createElement('div');
    made.className = 'contents';
    return made;
  });
  return { place: <PartPlace element={element} />, part: createPortal(content, element) };
}
