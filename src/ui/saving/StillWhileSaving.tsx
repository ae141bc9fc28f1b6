import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { focusOn } from '#ui/environment/focusOn.ts';

interface StillWhileSavingProps {
  saving: boolean;
  children: ReactNode;
}

/**
 * Disables a form while it is being saved, because text that is typed during the save would be lost. Meanwhile, the
 * list item or dialog around the form has the focus, so that Tab continues from there. After the save, the last field
 * gets the focus back, if the form is still open.
 */
export function StillWhileSaving({ saving, children }: StillWhileSavingProps) {
  const container = useRef<HTMLDivElement>(null);
  /** The field that had the focus last. */
  const written = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    const around = container.current!.parentElement!;
    const { activeElement, body } = around.ownerDocument;
    const holder = around.closest<HTMLElement>('li, [tabindex]');
    const isHeld = activeElement === (holder ?? body);
    if (!saving && isHeld) written.current?.focus({ preventScroll: true });
    const isLost = activeElement === body || activeElement === written.current;
    if (saving && isLost && holder) focusOn(holder);
  }, [saving]);
  return (
    <div
      ref={container}
      className="contents"
      inert={saving}
      onFocus={({ target }) => void (written.current = target)}
    >
      {children}
    </div>
  );
}
