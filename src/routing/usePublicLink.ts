import { type To, useLocation } from 'react-router';

const invitation = ['referral_code', 'referral_source_token'];

/**
 * Returns a function that creates link targets between public pages. The links keep the invitation code, and the
 * navigation state, which says where the visitor wants to go.
 */
export function usePublicLink(): (path: string) => { to: To; state: unknown } {
  const { search, state } = useLocation();
  const invited = [...new URLSearchParams(search)].filter(([name]) => invitation.includes(name));
  const passedOn = String(new URLSearchParams(invited));
  return (pathname) => ({ to: { pathname, search: passedOn }, state });
}
