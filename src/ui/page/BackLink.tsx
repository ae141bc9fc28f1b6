import { Link } from 'react-router';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';

/** The way back at the head of a page, where that is an address of its own. */
export const BackLink = ({ to, label }: { to: string; label: string }) => (
  <Link to={to} aria-label={label} data-tooltip={label} className="vl-reach flex">
    <ArrowLeftIcon size={18} />
  </Link>
);
