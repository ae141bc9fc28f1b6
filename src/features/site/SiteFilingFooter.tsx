/*
 * Shows the site's registration number as a fixed footer on the few public pages listed here.
 */
import { isNativeShell } from '#hosts/facts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { siteFiling } from './siteFiling.ts';

/** Public pages whose own footer doesn't show the site's registration number. */
const paths: string[] = [appRoutes.login, appRoutes.invite, appRoutes.download];

export function SiteFilingFooter() {
  const path = useCurrentPath();
  // The number and its link are both needed, and the path must match exactly: a subpath of a
  // listed page shows nothing.
  if (!siteFiling.number || !siteFiling.url || isNativeShell() || !paths.includes(path))
    return null;
  return (
    <footer className="fixed inset-x-0 bottom-2 text-center text-xs text-faint">
      <a href={siteFiling.url} target="_blank" rel="noreferrer">
        {siteFiling.number}
      </a>
    </footer>
  );
}
