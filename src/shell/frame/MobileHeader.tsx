/*
 * Renders the bar at the top of a page on narrow screens, with a back button and title if the page
 * has a parent, and with the brand otherwise. `MobileHeader` first decides from the path, the host
 * and the layout store whether there is a bar at all, and then finds the parent to which `WayBack`
 * leads. The bar ends in an empty element whose id depends on the kind of page.
 */
import { useLocation, useNavigate } from 'react-router';
import { buildConfig } from '#base/buildConfig.ts';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useOpenBesideConsole } from '#features/conference/frame/useOpenBesideConsole.ts';
import { needsConferenceChrome } from '#features/conference/navigation.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo, useCurrentPath } from '#routing/navigation.ts';
import { type Page, pathParams, useCurrentPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { BrandTile } from '#ui/brand/BrandTile.tsx';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { BackButton } from '#ui/page/BackButton.tsx';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { hasMobileHeader, parentPath } from './backTargets.ts';
import { isSettingsPath } from './tabMemory.ts';
import './mobileHeader.css';

/** Shows the title of the page, unless the page itself begins with its title. */
function PageTitle({ page: { title, frame, namedByFrame } }: { page: Page }) {
  const { t } = useTranslation();
  // The title is centred over the whole row, so it must let pointer events through, and its insets
  // leave room for the buttons at both ends.
  return (
    <span className="pointer-events-none absolute inset-x-11 line-clamp-2 text-center text-base leading-tight font-semibold text-balance text-ink">
      {frame === 'conference' && <BrandWord />}
      {namedByFrame && title && t(title)}
    </span>
  );
}

/**
 * Returns to the parent page in one of three ways, and `parentInNewTab` is tested first, so it
 * also wins on a conference page.
 */
function WayBack({ to, page, conference }: { to: string; page: Page; conference: boolean }) {
  const { t } = useTranslation();
  const { state } = useLocation();
  const navigate = useNavigate();
  const openBeside = useOpenBesideConsole();
  // A conference page replaces its own history entry, so Back in the browser doesn't lead to it
  // again. It also hands on the state of its location, which the parent wouldn't receive
  // otherwise.
  const goBack = () => {
    if (page.parentInNewTab) openBeside(to);
    else if (conference) void navigate(to, { replace: true, state });
    else goBackTo(to);
  };
  return (
    <BackButton
      label={t(page.parentLabel ?? 'common.back')}
      showLabel={conference}
      onClick={goBack}
    />
  );
}

function Brand() {
  const enterprise = isEnterpriseEdition(useAuthConfigStore(({ config }) => config));
  return (
    <span className="flex items-center gap-2 text-base font-semibold text-ink">
      <span className="grid size-8 place-items-center">
        <BrandTile size={30} />
      </span>
      <BrandWord />
      {enterprise && (
        <span className="rounded-sm bg-surface px-1.5 text-xs font-medium text-muted">
          Enterprise
        </span>
      )}
    </span>
  );
}

/** Shows the title of the page and a back button, on narrow screens of the classic frame. */
export function MobileHeader({ settingsParentTab = appRoutes.profile as string }) {
  const path = useCurrentPath();
  const page = useCurrentPage();
  const inWorkspace = useShellLayoutStore(({ active }) => active);
  // This return must stay below the hooks, because React needs the same hooks in each render. On a
  // desktop host, only settings pages get past this check.
  if (!hasMobileHeader(path) || inWorkspace || (isDesktopHost() && !isSettingsPath(path)))
    return null;

  // The back button needs both a known page and a parent. If either is missing, the brand takes
  // its place.
  const parent = parentPath(path, settingsParentTab);
  const conference = needsConferenceChrome(path);
  // A moment's page keeps the bar up to the `lg` breakpoint, other pages only up to `md`.
  const detail = pathParams(appRoutes.moment(':id'), path) !== undefined;
  // The id for details wins if both conditions hold. On a page that is neither, the chain is
  // `false || false || undefined`, so the element gets no id.
  const actionsId =
    (detail && 'vl-detail-mobile-actions') ||
    (conference && 'vl-conference-mobile-actions') ||
    undefined;
  return (
    <header
      className={cn(
        'vl-mobile-header sticky top-0 z-30 shrink-0 overflow-x-clip px-3 max-md:pt-[var(--vl-native-safe-top,env(safe-area-inset-top))]',
        detail ? 'lg:hidden' : 'md:hidden',
      )}
    >
      <GlassSurface
        aria-hidden
        shape="capsule"
        className="absolute! inset-[-1px_-1px_0] rounded-none"
      />
      <div
        className={cn(
          'relative flex items-center justify-between gap-2',
          buildConfig.target === 'shell' ? 'h-11' : 'h-14',
        )}
      >
        {page && parent ? (
          <>
            <WayBack to={parent} page={page} conference={conference} />
            <PageTitle page={page} />
          </>
        ) : (
          <Brand />
        )}
        <div id={actionsId} className="flex items-center gap-1" />
      </div>
    </header>
  );
}
