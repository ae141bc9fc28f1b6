import type { HTMLAttributes, KeyboardEvent, MouseEvent, RefCallback } from 'react';
import { isNativeShell } from '#hosts/facts.ts';
import { openAppPath } from '#routing/navigation.ts';
import { staysHere } from '#ui/environment/staysHere.ts';

interface RowHitProps extends HTMLAttributes<HTMLElement> {
  ref?: RefCallback<HTMLElement>;
  /** Path to which the row links. Without a path, the row is a button. */
  to?: string;
  /** Called on a plain click. By default, the page at `to` is opened. */
  onOpen?: () => void;
  disabled?: boolean;
}

/**
 * The clickable part of a row. A native shell has no browser tabs, so there the row is always a button and never a
 * link.
 */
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

  function openInApp(event: MouseEvent): void {
    if (!staysHere(event)) return;
    event.preventDefault();
    onOpen();
  }
  /**
   * Lets the space bar open a link, too. Browsers do this only for buttons, but all rows should react to the same keys.
   */
  function press(event: KeyboardEvent<HTMLElement>): void {
    attributes.onKeyDown?.(event);
    if (event.key !== ' ') return;
    event.preventDefault();
    event.currentTarget.click();
  }
  return (
    <a data-list-item="" {...attributes} href={to} onClick={openInApp} onKeyDown={press}>
      {children}
    </a>
  );
}
