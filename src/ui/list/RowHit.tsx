import type { HTMLAttributes, MouseEvent, RefCallback } from 'react';
import { isNativeShell } from '#hosts/facts.ts';
import { openAppPath } from '#routing/navigation.ts';
import { staysHere } from '#ui/environment/staysHere.ts';

interface RowHitProps extends HTMLAttributes<HTMLElement> {
  ref?: RefCallback<HTMLElement>;
  /** The address of what the row is about, which makes it a link. */
  to?: string;
  /** What a plain click does, if it doesn't simply lead there. */
  onOpen?: () => void;
  disabled?: boolean;
}

/** What opens a row. The native shells have no other tabs: there it is always a button. */
export function RowHit({
  to = '',
  onOpen = () => void openAppPath(to),
  children,
  ...attributes
}: RowHitProps) {
  if (!to || isNativeShell())
    return (
      <button type="button" data-list-item="" {...attributes} onClick={onOpen}>
        {children}
      </button>
    );

  function follow(event: MouseEvent): void {
    if (!staysHere(event)) return;
    event.preventDefault();
    onOpen();
  }
  return (
    <a data-list-item="" {...attributes} href={to} onClick={follow}>
      {children}
    </a>
  );
}
