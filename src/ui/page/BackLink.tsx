import { Link } from 'react-router';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';

/** A link at the top of a page that leads back to the parent page. */
export const BackLink = ({ to, label }: { to: string; label: string }) => (
  <Link to={to} aria-label={label} data-tooltip={label} className="vl-reach flex">
    <ArrowLeftIcon size={18} />
  </Link>
);
