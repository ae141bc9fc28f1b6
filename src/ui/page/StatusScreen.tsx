import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { StateArt } from '#ui/motion/StateArt.tsx';
import type { StateArtKind } from '#ui/motion/stateArt.ts';

interface StatusScreenProps {
  art: StateArtKind;
  title: ReactNode;
  hint?: ReactNode;
  /** The actions that lead on. */
  children?: ReactNode;
  header?: ReactNode;
  /** A block of a page instead of the whole of it. */
  embedded?: boolean;
  as?: 'main' | 'div' | 'section';
}

/** Says what happened where a page would be. */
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
