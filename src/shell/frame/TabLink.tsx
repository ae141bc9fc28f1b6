import type { ComponentProps, MouseEvent } from 'react';
import { NavLink } from 'react-router';
import { staysHere } from '#ui/environment/staysHere.ts';
import { useTabNavigation } from './tabNavigation.ts';

interface TabLinkProps extends ComponentProps<typeof NavLink> {
  to: string;
}

/** Links to a main tab, which replaces the current entry in the browser's history. */
export function TabLink({ to, onClick, ...attributes }: TabLinkProps) {
  const goToTab = useTabNavigation();
  const openInApp = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event);
    if (event.defaultPrevented || !staysHere(event)) return;
    event.preventDefault();
    void goToTab(to);
  };
  return <NavLink {...attributes} to={to} replace onClick={openInApp} />;
}
