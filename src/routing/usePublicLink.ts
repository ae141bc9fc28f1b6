import { type To, useLocation } from 'react-router';

const invitation = ['referral_code', 'referral_source_token'];

/** Leads from one page that needs no sign-in to the next, and takes along who invited the visitor and where they want to go. */
export function usePublicLink(): (path: string) => { to: To; state: unknown } {
  const { search, state } = useLocation();
  const invited = [...new URLSearchParams(search)].filter(([name]) => invitation.includes(name));
  const passedOn = String(new URLSearchParams(invited));
  return (pathname) => ({ to: { pathname, search: passedOn }, state });
}
