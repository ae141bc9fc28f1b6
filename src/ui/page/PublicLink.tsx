import { Link, type LinkProps } from 'react-router';
import { usePublicLink } from '#routing/usePublicLink.ts';

/** A link from one page without sign-in to another, or to the sign-in page. */
export function PublicLink({ to, ...attributes }: LinkProps & { to: string }) {
  return <Link {...attributes} {...usePublicLink()(to)} />;
}
