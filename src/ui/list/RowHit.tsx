import type { HTMLAttributes, KeyboardEvent, MouseEvent, RefCallback } from 'react';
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
  /** The arrow keys lead through the rows, and the space bar opens each, whether it is a link or a button. */
  function press(event: KeyboardEvent<HTMLElement>): void {
    if (event.key !== ' ') return;
    event.preventDefault();
    event.currentTarget.click();
  }
  return (
    <a data-list-item="" {...attributes} href={to} onClick={follow} onKeyDown={press}>
      {children}
    </a>
  );
}
