import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { StateArtKind } from '#ui/motion/stateArt.ts';
import { StateArt } from '#ui/motion/StateArt.tsx';

interface StatusScreenProps {
  art: StateArtKind;
  title: ReactNode;
  hint?: ReactNode;
  /** The buttons with which the user can continue. */
  children?: ReactNode;
  header?: ReactNode;
  /** Shows the screen as a part of another page. */
  embedded?: boolean;
  as?: 'main' | 'div' | 'section';
}

/** A message in place of a page, such as "Page not found". */
export function StatusScreen({
  art,
  title,
  hint,
  children,
  header,
  embedded = false,
  as: Element = 'main',
}: StatusScreenProps) {
  return (
    <Element className={cn('vl-status-screen', embedded && 'vl-status-screen--embedded')}>
      {header}
      <StateArt kind={art} size="lg" />
      <div className="vl-status-screen__copy">
        <h1 className="vl-status-screen__title">{title}</h1>
        {hint && <p className="vl-status-screen__hint">{hint}</p>}
      </div>
      {children && <div className="vl-status-screen__actions">{children}</div>}
    </Element>
  );
}
