/*
 * Shows a heading, a short introduction and a start button beside a picture. It keeps no state and
 * doesn't navigate, so what follows a press is up to `onStart`. The default picture stands in only
 * for an undefined `wheel`; passing null leaves its place empty.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { PersonaCodesWheel } from '../persona/PersonaCodesWheel.tsx';
import './coldStart.css';

/** Invites a user without a persona to answer the questionnaire. */
export function PersonaPreviewEntry({
  onStart,
  wheel = <PersonaCodesWheel />,
}: {
  onStart: () => void;
  /** A picture to show instead of `PersonaCodesWheel`. */
  wheel?: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <section className="vl-cold-invitation">
      <div>
        <p className="vl-cold-eyebrow">{t('profileCold.kicker')}</p>
        <h2>
          {t('profileCold.heroTop')} <BrandWord />
        </h2>
        <p>{t('profileCold.intro')}</p>
        <Button size="lg" onClick={onStart}>
          {t('profileCold.start')}
        </Button>
      </div>
      <div>{wheel}</div>
      <p className="vl-cold-step__legal">{t('profileCold.personaNote')}</p>
    </section>
  );
}
