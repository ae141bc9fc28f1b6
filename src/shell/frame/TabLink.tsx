import type { ComponentProps, MouseEvent } from 'react';
import { NavLink } from 'react-router';
import { useTabNavigation } from './tabNavigation.ts';

interface TabLinkProps extends ComponentProps<typeof NavLink> {
  to: string;
}

const isPlainClick = (event: MouseEvent): boolean =>
  event.button === 0 && !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey);

/** A link that changes the tab; with a modifier key the browser opens it elsewhere, as it does with any link. */
export function TabLink({ to, onClick, ...attributes }: TabLinkProps) {
  const goToTab = useTabNavigation();
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event);
    if (event.defaultPrevented || !isPlainClick(event)) return;
    event.preventDefault();
    void goToTab(to);
  };
  return <NavLink {...attributes} to={to} replace onClick={follow} />;
}
