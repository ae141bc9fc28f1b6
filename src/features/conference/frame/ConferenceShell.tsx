import './frame.css';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { Link, useLocation, useNavigate } from 'react-router';
import { goBackTo, useCurrentPath } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { useHeaderSlot } from '#ui/page/useHeaderSlot.ts';
import { isConferenceBroadcastRoute, needsConferenceChrome } from '../navigation.ts';
import { FeedbackButton } from './FeedbackButton.tsx';
import { isSubPage, parentPage } from './parentPage.ts';
import { useOpenBesideConsole } from './useOpenBesideConsole.ts';

/** The way back from a session leads to its conference; from other pages, to where the user came from. */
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
  /** Shown where the frame has no header that leads back. */
  back?: ReactNode;
  actions?: ReactNode;
  sessionWorkspace: boolean;
  children: ReactNode;
}

/** Surrounds a conference page within the frame of the application. */
function FramedChrome({ back, actions, sessionWorkspace, children }: FramedChromeProps) {
  const { inWorkspace } = useFrameContext();
  const onPhone = !useTabletOrWider();
  const fillsHeader = onPhone && sessionWorkspace;
  const place = useHeaderSlot('vl-conference-mobile-actions', String(fillsHeader));
  const tools = (
    <>
      {actions}
      <FeedbackButton />
    </>
  );
  return (
    <>
      {fillsHeader && place ? (
        createPortal(tools, place)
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

/** The way to all conferences. Whoever broadcasts must not leave the page. */
const directoryLink = (path: string) =>
  isConferenceBroadcastRoute(path)
    ? { to: publicPageUrl(appRoutes.conferences), target: '_blank', rel: 'noopener noreferrer' }
    : { to: appRoutes.conferences };

/** Surrounds a conference page for whoever came from outside the application. */
function PublicChrome({ back, kicker, actions, children }: PublicChromeProps) {
  const { t } = useTranslation();
  const path = useCurrentPath();
  const directory = directoryLink(path);
  const atDirectory = path === appRoutes.conferences;
  return (
    <>
      <header className="vl-conference-bar">
        {back}
        <Link {...directory} className="vl-conference-bar__brand vl-reach" aria-label="Vorlane">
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
  /** What the page is called, where it tells visitors itself where they are. */
  kicker?: string;
  actions?: ReactNode;
  wide?: boolean;
  /** Even wider. */
  expansive?: boolean;
  /** The page is as long as its content; else it fills the window, and its parts scroll. */
  flow?: boolean;
  /** The page of a session, which needs all the room of a phone. */
  sessionWorkspace?: boolean;
  children: ReactNode;
}

/** Surrounds every conference page, within the frame of the application and without. */
export function ConferenceShell({
  kicker,
  actions,
  wide = false,
  expansive = false,
  flow = false,
  sessionWorkspace = false,
  children,
}: ConferenceShellProps) {
  const { framed } = useFrameContext();
  const back = isSubPage(useCurrentPath()) && <ConferenceBackButton />;
  const Content = framed ? 'div' : 'main';
  const page = (
    <Content
      className="vl-conference__page"
      data-width={(expansive && 'expansive') || (wide && 'wide') || undefined}
    >
      {children}
    </Content>
  );
  return (
    <div
      className="vl-conference"
      data-framed={framed || undefined}
      data-flow={flow || undefined}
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
