import type { ReactNode } from 'react';
import { isNativeShell } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { BackButton } from './BackButton.tsx';
import { LanguageMenu } from './LanguageMenu.tsx';
import { PublicLink } from './PublicLink.tsx';

interface PublicPageShellProps {
  actions?: ReactNode;
  footer?: ReactNode;
  /** The language of the content, if it isn't the language of the interface. */
  lang?: string;
  /** Shows the content as a part of another page. */
  embedded?: boolean;
  /** The path to which the back button leads if the browser history is empty. */
  backFallback?: string;
  children?: ReactNode;
}

/** The header and footer around pages that need no sign-in. */
export function PublicPageShell({
  actions,
  footer,
  lang,
  embedded = false,
  backFallback,
  children,
}: PublicPageShellProps) {
  const { t } = useTranslation();
  const inMiniProgram = useIsMiniProgram();
  const showsBack = backFallback !== undefined && !embedded && (isNativeShell() || inMiniProgram);
  const Main = embedded ? 'div' : 'main';
  return (
    <div className="vl-u2-public" lang={lang} data-embedded={embedded || undefined}>
      <header className="vl-u2-public__header print:hidden">
        {showsBack && (
          <BackButton label={t('common.back')} onClick={() => goBackTo(backFallback)} />
        )}
        <PublicLink
          to={appRoutes.info}
          className="vl-u2-public__brand vl-reach"
          aria-label="Vorlane"
        >
          <BrandLockup />
        </PublicLink>
        <div className="vl-u2-public__actions">
          <LanguageMenu />
          {actions}
        </div>
      </header>
      <Main className="vl-u2-public__main">{children}</Main>
      <footer className="vl-u2-public__footer print:hidden">
        {footer}
        <nav aria-label={t('legal.navLabel')}>
          <PublicLink to={appRoutes.privacy}>{t('legal.privacyTitle')}</PublicLink>
          <PublicLink to={appRoutes.terms}>{t('legal.termsTitle')}</PublicLink>
        </nav>
      </footer>
    </div>
  );
}
