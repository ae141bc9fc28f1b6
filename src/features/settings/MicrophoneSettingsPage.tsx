import '#base/unbuilt.ts';
import { RecordingSettingsFrame } from './RecordingSettingsFrame.tsx';
import { useTranslation } from '#texts/texts.ts';

export default function MicrophoneSettingsPage() {
  const { t } = useTranslation();
  return (
    <RecordingSettingsFrame title={t('microphone.settings')}>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </RecordingSettingsFrame>
  );
}
