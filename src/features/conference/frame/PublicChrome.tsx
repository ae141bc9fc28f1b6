/*
 * Puts a header above the page content, with a brand link, an optional breadcrumb, the language
 * menu, the page's actions and the feedback button. The current path decides two things: whether
 * links to the conference list open a new tab, and which part of the breadcrumb is marked as the
 * current page.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { isConferenceBroadcastRoute } from '../navigation.ts';
import { FeedbackButton } from './FeedbackButton.tsx';

interface PublicChromeProps {
  back?: ReactNode;
  /**
   * Without this text the whole breadcrumb is left out, including its link to the list. The brand
   * link still leads there.
   */
  kicker?: string;
  actions?: ReactNode;
  children: ReactNode;
}

/** Whoever broadcasts must not leave the page. */
const inNewTab = { target: '_blank', rel: 'noopener noreferrer' };

/** Surrounds a conference page for whoever came from outside the application. */
export function PublicChrome({ back, kicker, actions, children }: PublicChromeProps) {
  const { t } = useTranslation();
  const path = useCurrentPath();
  // Spreading undefined adds no properties, so outside a broadcast both links navigate in the same
  // tab.
  const target = isConferenceBroadcastRoute(path) ? inNewTab : undefined;
  // Exactly one part of the breadcrumb carries aria-current: the link on the list page itself, the
  // kicker on other pages.
  const atDirectory = path === appRoutes.conferences;
  return (
    <>
      <header className="vl-conference-bar">
        {back}
        <Link
          to={appRoutes.conferences}
          {...target}
          className="vl-conference-bar__brand vl-reach"
          aria-label="Vorlane"
        >
          <img src="/products/vorlane.png" alt="" width={30} height={30} />
          <BrandWord decorative className="max-sm:hidden" />
        </Link>
        {kicker && (
          <nav aria-label={t('conference.listTitle')} className="vl-conference-bar__crumbs">
            <Link
              to={appRoutes.conferences}
              {...target}
              aria-current={atDirectory ? 'page' : undefined}
            >
              {t('conference.listTitle')}
            </Link>
            <ChevronRightIcon size={13} />
            <span aria-current={atDirectory ? undefined : 'page'} title={kicker}>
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
