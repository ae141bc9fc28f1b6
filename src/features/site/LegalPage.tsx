/*
 * Shows the privacy policy or the terms with one component, chosen by the current path. Path and
 * language together select a document, whose title becomes the page title and whose sections feed
 * both the table of contents and the text. Switching tabs navigates to the other route, which
 * leads back through the same selection.
 */
import './legal/legal.css';
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { usePublicLink } from '#routing/usePublicLink.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { scrollToHash } from '#ui/page/scrollToHash.ts';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { ContactLink } from './legal/ContactLink.tsx';
import { legalDocuments } from './legal/legalDocuments.ts';
import { LegalFacts } from './legal/LegalFacts.tsx';
import { useHasSession } from './useHasSession.ts';

export default function LegalPage() {
  const { t, language } = useTranslation();
  const navigate = useNavigate();
  const linkTo = usePublicLink();
  const hasSession = useHasSession();
  // Any path other than the terms route counts as privacy.
  const kind = useCurrentPath() === appRoutes.terms ? 'terms' : 'privacy';
  const { title, summary, sections } = legalDocuments[language][kind];
  usePageTitle(title);
  // Runs after the first render and whenever the title changes, so switching to a document with
  // another title moves the view again. The hash is tried first and the top is only the fallback,
  // as scrolling there unconditionally would undo a link to one section.
  useEffect(() => {
    if (!scrollToHash()) window.scrollTo(0, 0);
  }, [title]);

  // Each section id is both the link target in the contents and the id of the wrapper around the
  // text, so ids must be unique within a document, and changing one breaks existing links to that
  // section.
  return (
    <PublicPageShell
      lang={SUPPORTED_LANGUAGES[language].locale}
      backFallback={hasSession ? appRoutes.home : appRoutes.info}
      actions={
        <Button variant="secondary" size="sm" asChild>
          <PublicLink to={hasSession ? appRoutes.record : appRoutes.login}>
            {t(hasSession ? 'legal.openApp' : 'legal.login')}
          </PublicLink>
        </Button>
      }
      footer={<ContactLink>{t('legal.contactUs')}</ContactLink>}
    >
      <PageFrame width="read" className="vl-legal">
        <SegmentedTabs
          label={t('legal.navLabel')}
          value={kind}
          onChange={(chosen) => {
            // `chosen` is `privacy` or `terms`, so both must also be keys of `appRoutes`. The
            // state from `linkTo` has to travel along with the route, and `replace` keeps tab
            // switches from piling up in the history.
            const { to, state } = linkTo(appRoutes[chosen]);
            void navigate(to, { state, replace: true });
          }}
          tabs={[
            { value: 'privacy', label: t('legal.privacyTitle') },
            { value: 'terms', label: t('legal.termsTitle') },
          ]}
        />
        <PageHeader hero title={title} description={summary} />
        <LegalFacts />
        <Notice>{t('legal.notice')}</Notice>
        <nav aria-label={t('legal.toc')} className="vl-legal__contents">
          {sections.map((section) => (
            <a key={section.id} href={`#${section.id}`}>
              {section.title}
            </a>
          ))}
        </nav>
        <article className="vl-legal__text">
          {sections.map((section) => (
            <div key={section.id} id={section.id}>
              <PageSection title={section.title}>{section.content}</PageSection>
            </div>
          ))}
        </article>
        <p className="text-xs text-faint">{t('legal.copyright', { year: 2026 })}</p>
      </PageFrame>
    </PublicPageShell>
  );
}
