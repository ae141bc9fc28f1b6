/*
 * Builds the public landing page as a fixed sequence of sections with example mock-ups, between a
 * hero and a closing section that both offer the start button. Two facts vary it: whether the page
 * runs in the native shell and whether the visitor has a session. The shell hides the download
 * button and the registration number, while the session sets the back fallback. The texts follow
 * the current language.
 */
import './landing/landing.css';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { CapabilityList } from './landing/CapabilityList.tsx';
import { ConferenceMock } from './landing/mocks/ConferenceMock.tsx';
import { LiveSummaryMock } from './landing/mocks/LiveSummaryMock.tsx';
import { ProductStrip } from './landing/ProductStrip.tsx';
import { StartButton } from './landing/StartButton.tsx';
import { siteFiling } from './siteFiling.ts';
import { useHasSession } from './useHasSession.ts';

/**
 * Leads to the conferences route from both the header and the events section. The caller's
 * `className` is added to the shared link style, which lets the header hide its link on small
 * screens.
 */
function EventsLink({ className, children }: { className: string; children: ReactNode }) {
  return (
    <Link to={appRoutes.conferences} className={cn('vl-landing__link', className)}>
      {children}
    </Link>
  );
}

/** Shows visitors what the application does. */
export default function InfoPage() {
  const { t, language } = useTranslation();
  const hasSession = useHasSession();
  // False in the native shell, where a visitor already has the application: the download page
  // would only redirect home from there.
  const inBrowser = !isNativeShell();
  // Without a session the fallback is undefined, so the home route isn't offered to a visitor who
  // isn't logged in. The registration link also needs a non-empty number. `key={language}` makes
  // React remount both mock-ups when the language changes, so any state they hold starts afresh in
  // the new language.
  return (
    <PublicPageShell
      backFallback={hasSession ? appRoutes.home : undefined}
      actions={
        <>
          <EventsLink className="mr-2 max-sm:hidden">{t('info.navConferences')}</EventsLink>
          <StartButton variant="secondary" size="sm" />
        </>
      }
      footer={
        <>
          <span>{t('info.footerNote')}</span>
          {inBrowser && siteFiling.number && (
            <a href={siteFiling.url} target="_blank" rel="noreferrer">
              {siteFiling.number}
            </a>
          )}
        </>
      }
    >
      <PageFrame width="wide" className="vl-landing">
        <PageHeader hero title={t('info.heroTitle')} description={t('info.heroLead')} />
        <div className="mt-8 flex flex-wrap gap-3">
          <StartButton size="lg" />
          {inBrowser && (
            <Button variant="secondary" size="lg" asChild>
              <PublicLink to={appRoutes.download}>{t('info.ctaDownload')}</PublicLink>
            </Button>
          )}
        </div>
        <PageSection title={t('info.ch3Title')}>
          <p>{t('info.ch3Body')}</p>
          <div className="vl-landing__show">
            <LiveSummaryMock key={language} />
          </div>
        </PageSection>
        <PageSection title={t('info.ch4Title')} className="vl-landing__aside">
          <p>{t('info.ch4Body')}</p>
          <div className="vl-landing__show">
            <div className="vl-landing__answer vl-card">
              <b>{t('info.mock.ask')}</b>
              <p>{t('info.mock.answer')}</p>
              <small>
                {t('info.mock.source1')} · {t('info.mock.source2')}
              </small>
            </div>
          </div>
        </PageSection>
        <PageSection title={t('info.ch5Title')}>
          <p>{t('info.ch5Body')}</p>
          <EventsLink className="vl-reach">{t('info.navConferences')} →</EventsLink>
          <div className="vl-landing__show">
            <ConferenceMock key={language} />
          </div>
        </PageSection>
        <PageSection title={t('info.moreTitle')}>
          <CapabilityList />
        </PageSection>
        <ProductStrip />
        <PageSection title={t('info.closingTitle')}>
          <p>{t('info.closingBody')}</p>
          <StartButton size="lg" />
        </PageSection>
      </PageFrame>
    </PublicPageShell>
  );
}
