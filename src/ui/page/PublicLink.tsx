import { Link, type LinkProps } from 'react-router';
import { usePublicLink } from '#routing/usePublicLink.ts';

/** A link on a page that needs no sign-in to another one, or to the sign-in. */
export function PublicLink({ to, ...attributes }: LinkProps & { to: string }) {
  return <Link {...attributes} {...usePublicLink()(to)} />;
}
