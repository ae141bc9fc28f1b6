import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';

/** The user's voiceprints, or the one that is given. */
export const VoiceprintSection: FunctionComponent<{ featureId?: string }> = () => {
  const { t } = useTranslation();
  return (
    <PageSection title={t('settings.voiceprint')}>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </PageSection>
  );
};
