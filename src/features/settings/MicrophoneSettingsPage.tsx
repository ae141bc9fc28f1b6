import { MicrophoneSettingsContent } from '#features/microphone/choice/MicrophoneSettingsContent.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { RecordingSettingsFrame } from './RecordingSettingsFrame.tsx';

export default function MicrophoneSettingsPage() {
  const { t } = useTranslation();
  return (
    <RecordingSettingsFrame title={t('microphone.settings')}>
      <PageSection className="vl-card p-5">
        <MicrophoneSettingsContent />
      </PageSection>
    </RecordingSettingsFrame>
  );
}
