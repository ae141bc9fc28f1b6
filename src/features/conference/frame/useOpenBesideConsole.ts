import { useLocation, useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';

/** Leads on from the console of a broadcast, which goes on only in the page that sends it. */
export function useOpenBesideConsole(): (path: string) => void {
  const { state } = useLocation();
  const navigate = useNavigate();
  return (path) => {
    // An application has one page, whose console asks whoever is about to leave it.
    if (isNativeShell()) void navigate(path, { state });
    else window.open(path, '_blank', 'noopener,noreferrer');
  };
}
