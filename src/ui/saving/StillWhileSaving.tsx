import { type ReactNode, useLayoutEffect, useRef } from 'react';

interface StillWhileSavingProps {
  saving: boolean;
  children: ReactNode;
}

/**
 * What is typed into a form while it is being saved would go with the form. So nobody can, and the one who was writing
 * goes on in the same place if it was not saved. Something around it must be able to hold the focus meanwhile.
 */
export function StillWhileSaving({ saving, children }: StillWhileSavingProps) {
  const place = useRef<HTMLDivElement>(null);
  /** The field that had the focus last. */
  const written = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    const around = place.current!.parentElement!;
    const holder = around.closest<HTMLElement>('[tabindex]');
    const { activeElement, body } = around.ownerDocument;
    const isHeld = activeElement === holder;
    if (!saving && isHeld) written.current?.focus({ preventScroll: true });
    const isLost = activeElement === body || activeElement === written.current;
    if (saving && isLost) holder?.focus({ preventScroll: true });
  }, [saving]);
  return (
    <div
      ref={place}
      className="contents"
      inert={saving}
      onFocus={({ target }) => void (written.current = target)}
    >
      {children}
    </div>
  );
}
