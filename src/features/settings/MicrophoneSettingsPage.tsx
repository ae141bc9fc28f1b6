/*
 * Places the microphone settings in a card on a page below the recording settings, with the title
 * and the way back supplied by `SettingsFrame`.
 */
import { MicrophoneSettingsContent } from '#features/microphone/choice/MicrophoneSettingsContent.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { SettingsFrame } from './SettingsFrame.tsx';

export default function MicrophoneSettingsPage() {
  const { t } = useTranslation();
  return (
    <SettingsFrame title={t('microphone.settings')}>
      <PageSection className="vl-card p-5">
        <MicrophoneSettingsContent />
      </PageSection>
    </SettingsFrame>
  );
}
