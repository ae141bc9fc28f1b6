/*
 * Shows the frame of the recording settings under the microphone title, with the not-built hint
 * where controls would stand.
 */
import '#unbuilt.ts';
import { RecordingSettingsFrame } from '#pages/settings/RecordingSettingsFrame.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';

export default function MicrophoneSettingsPage() {
  const { t } = useTranslation();
  return (
    <RecordingSettingsFrame title={t('microphone.settings')}>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </RecordingSettingsFrame>
  );
}
