import { HotwordSection } from '#features/personal/hotwords/HotwordSection.tsx';
import { VoiceprintSection } from '#features/speakers/voiceprints/VoiceprintSection.tsx';
import { useTranslation } from '#texts/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { RecordingFolderRow } from './RecordingFolderRow.tsx';
import { SummaryDetailRow } from './SummaryDetailRow.tsx';

export function RecordingPanel() {
  const { t } = useTranslation();
  return (
    <>
      <PageSection title={t('settings.preferences')}>
        <SettingsCard>
          <SummaryDetailRow />
          <RecordingFolderRow />
        </SettingsCard>
      </PageSection>
      <VoiceprintSection />
      <HotwordSection />
    </>
  );
}
