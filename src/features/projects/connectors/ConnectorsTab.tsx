import '#base/unbuilt.ts';
import { useTranslation } from '#texts/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';

/** The services that the assistant may use for the user. */
export function ConnectorsTab() {
  const { t } = useTranslation();
  return (
    <PageSection title={t('assistant.settings.tabs.connectors')}>
      <p className="text-sm text-muted">{t('notBuilt.hint')}</p>
    </PageSection>
  );
}
