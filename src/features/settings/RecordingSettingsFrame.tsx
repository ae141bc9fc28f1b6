import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { SettingsFrame } from './SettingsFrame.tsx';

/** The page around one thing among the settings for recordings, with the way back to them. */
export function RecordingSettingsFrame({
  title,
  children,
}: {
  title: string;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <SettingsFrame
      title={title}
      activePath={appRoutes.settingsRecording}
      crumbs={[
        { label: t('settings.title'), to: appRoutes.settings },
        { label: t('settings.recordingRecognition'), to: appRoutes.settingsRecording },
      ]}
      leading={
        <BackButton
          label={t('common.back')}
          onClick={() => navigate(appRoutes.settingsRecording)}
        />
      }
    >
      {children}
    </SettingsFrame>
  );
}
