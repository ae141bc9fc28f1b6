import type { ComponentProps, MouseEvent } from 'react';
import { NavLink } from 'react-router';
import { staysHere } from '#ui/environment/staysHere.ts';
import { useTabNavigation } from './tabNavigation.ts';

interface TabLinkProps extends ComponentProps<typeof NavLink> {
  to: string;
}

/** A link that changes the tab; with a modifier key the browser opens it elsewhere, as it does with any link. */
export function TabLink({ to, onClick, ...attributes }: TabLinkProps) {
  const goToTab = useTabNavigation();
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event);
    if (event.defaultPrevented || !staysHere(event)) return;
    event.preventDefault();
    void goToTab(to);
  };
  return <NavLink {...attributes} to={to} replace onClick={follow} />;
}
