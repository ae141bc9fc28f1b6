import './frame.css';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { Link, useLocation, useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo, useCurrentPath } from '#routing/navigation.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { useHeaderSlot } from '#ui/page/useHeaderSlot.ts';
import { isConferenceBroadcastRoute, needsConferenceChrome } from '../navigation.ts';
import { FeedbackButton } from './FeedbackButton.tsx';
import { useOpenBesideConsole } from './useOpenBesideConsole.ts';

/** Whether the page is below the page of a conference or the organizer's list, and so needs a back button. */
const isSubPage = (path: string): boolean => path.split('/').filter(Boolean).length > 2;

/**
 * Returns the page above a conference page. The back button leads there if the user has come from outside the
 * application.
 */
function parentPage(path: string): string {
  const [, slug = '', ...below] = path.split('/').filter(Boolean);
  if (slug === 'manage') return appRoutes.conferenceOrganizer;
  if (!below.includes('manage')) return appRoutes.conference(slug);
  return below.length > 1 ? appRoutes.conferenceManage(slug) : appRoutes.conferenceOrganizer;
}

/** Renders the back button. It leads from a session to its conference, and from other pages to the previous page. */
function ConferenceBackButton() {
  const { t } = useTranslation();
  const { state } = useLocation();
  const navigate = useNavigate();
  const path = useCurrentPath();
  const page = useCurrentPage();
  const openBeside = useOpenBesideConsole();
  const target = needsConferenceChrome(path) ? page?.parent : undefined;

  function goBack() {
    if (!target) goBackTo(parentPage(path));
    else if (page!.parentInNewTab) openBeside(target);
    else void navigate(target, { state });
  }
  return (
    <BackButton
      label={t((target && page!.parentLabel) || 'common.back')}
      showLabel
      onClick={goBack}
    />
  );
}

interface FramedChromeProps {
  /** Back button, shown if the application's header has none. */
  back?: ReactNode;
  actions?: ReactNode;
  sessionWorkspace: boolean;
  children: ReactNode;
}

/** Surrounds a conference page inside the application's frame. */
function FramedChrome({ back, actions, sessionWorkspace, children }: FramedChromeProps) {
  const { inWorkspace } = useFrameContext();
  const onPhone = !useTabletOrWider();
  const fillsHeader = onPhone && sessionWorkspace;
  const headerSlot = useHeaderSlot('vl-conference-mobile-actions', String(fillsHeader));
  const tools = (
    <>
      {actions}
      <FeedbackButton />
    </>
  );
  return (
    <>
      {fillsHeader && headerSlot ? (
        createPortal(tools, headerSlot)
      ) : (
        <div className="vl-conference-tools">{tools}</div>
      )}
      {back && (inWorkspace || !onPhone) && <div className="vl-conference-back">{back}</div>}
      {children}
    </>
  );
}

interface PublicChromeProps {
  back?: ReactNode;
  kicker?: string;
  actions?: ReactNode;
  children: ReactNode;
}

/**
 * Returns a link to all conferences. On the page of a broadcast, the link opens a new tab, because leaving that page
 * would end the broadcast.
 */
const directoryLink = (path: string) =>
  isConferenceBroadcastRoute(path)
    ? { to: publicPageUrl(appRoutes.conferences), target: '_blank', rel: 'noopener noreferrer' }
    : { to: appRoutes.conferences };

/** Surrounds a conference page outside the application's frame with a header of its own. */
function PublicChrome({ back, kicker, actions, children }: PublicChromeProps) {
  const { t } = useTranslation();
  const path = useCurrentPath();
  const directory = directoryLink(path);
  const atDirectory = path === appRoutes.conferences;
  return (
    <>
      <header className="vl-conference-bar">
        {back}
        <Link
          {...directory}
          className="vl-reach flex flex-none items-center gap-2 rounded-sm text-base font-semibold text-ink"
          aria-label="Vorlane"
        >
          <img src="/products/vorlane.png" alt="" width={30} height={30} />
          <BrandWord decorative className="max-sm:hidden" />
        </Link>
        {kicker && (
          <nav aria-label={t('conference.listTitle')} className="vl-conference-bar__crumbs">
            <Link {...directory} aria-current={atDirectory ? 'page' : undefined}>
              {t('conference.listTitle')}
            </Link>
            <ChevronRightIcon size={13} />
            <span aria-current={atDirectory ? undefined : 'page'} data-tooltip={kicker}>
              {kicker}
            </span>
          </nav>
        )}
        <div className="vl-conference-bar__actions">
          <LanguageMenu />
          {actions}
          <FeedbackButton />
        </div>
      </header>
      {children}
    </>
  );
}

interface ConferenceShellProps {
  /** Name of the page in the header. Only pages outside the application's frame show it. */
  kicker?: string;
  actions?: ReactNode;
  /** Set when the page scrolls as a whole. Otherwise the page fills the window, and its parts scroll. */
  scrollsAsWhole?: boolean;
  /** Set for the page of a session, which needs all the room on a phone. */
  sessionWorkspace?: boolean;
  children: ReactNode;
}

/** Surrounds every conference page, inside the application's frame or outside. */
export function ConferenceShell({
  kicker,
  actions,
  scrollsAsWhole = false,
  sessionWorkspace = false,
  children,
}: ConferenceShellProps) {
  const { framed } = useFrameContext();
  const back = isSubPage(useCurrentPath()) && <ConferenceBackButton />;
  const Content = framed ? 'div' : 'main';
  const page = <Content className="flex min-h-0 flex-1 flex-col">{children}</Content>;
  return (
    <div
      className="vl-conference"
      data-framed={framed || undefined}
      data-flow={scrollsAsWhole || undefined}
      data-session={sessionWorkspace || undefined}
    >
      {framed ? (
        <FramedChrome back={back} actions={actions} sessionWorkspace={sessionWorkspace}>
          {page}
        </FramedChrome>
      ) : (
        <PublicChrome back={back} kicker={kicker} actions={actions}>
          {page}
        </PublicChrome>
      )}
    </div>
  );
}
