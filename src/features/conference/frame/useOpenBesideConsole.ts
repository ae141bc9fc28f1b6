import { useLocation, useNavigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';

/**
 * Returns a function that opens a page from the console of a broadcast. The page opens in a new tab, because leaving
 * the console would end the broadcast.
 */
export function useOpenBesideConsole(): (path: string) => void {
  const { state } = useLocation();
  const navigate = useNavigate();
  return (path) => {
    // A native application has no tabs. There, the console asks the user before they leave.
    if (isNativeShell()) void navigate(path, { state });
    else window.open(path, '_blank', 'noopener,noreferrer');
  };
}
