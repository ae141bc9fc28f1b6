import type { ReactNode } from 'react';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ContactLink } from './ContactLink.tsx';
import { legalMeta } from './legalMeta.ts';

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="min-w-0 wrap-anywhere">
    <dt className="text-xs text-muted">{label}</dt>
    <dd className="font-medium">{children}</dd>
  </div>
);

/** Shows from which date a legal document applies, and who is responsible for it. */
export function LegalFacts() {
  const { t, language } = useTranslation();
  // Use UTC, so that the date is the same in every time zone.
  const format = { dateStyle: 'long', timeZone: 'UTC' } as const;
  const { locale } = SUPPORTED_LANGUAGES[language];
  return (
    <dl className="flex flex-wrap gap-x-10 gap-y-4">
      <Fact label={t('legal.effectiveDate')}>
        {new Date(legalMeta.effectiveDate).toLocaleDateString(locale, format)}
      </Fact>
      <Fact label={t('legal.operator')}>{t('legal.operatorName')}</Fact>
      <Fact label={t('legal.contactEmail')}>
        <ContactLink />
      </Fact>
    </dl>
  );
}
