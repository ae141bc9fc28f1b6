import '#base/unbuilt.ts';
import { useTranslation } from '#texts/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';

/** The phones that get notifications, and which ones each of them gets. */
export function PushDeviceSection() {
  const { t } = useTranslation();
  return (
    <PageSection title={t('settings.pushDevices')}>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </PageSection>
  );
}
