/*
 * Shows the voiceprint named by the feature query parameter.
 */
import { Navigate, useSearchParams } from 'react-router';
import { VoiceprintSection } from '#features/speakers/voiceprints/VoiceprintSection.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { SettingsFrame } from './SettingsFrame.tsx';

export default function VoiceprintDetailPage() {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  const featureId = query.get('feature')?.trim();
  // Covers a missing, empty or blank parameter. With replace, Back does not return here only to be
  // redirected again. The key below remounts the section when the id changes.
  if (!featureId) return <Navigate to={appRoutes.settingsRecording} replace />;
  return (
    <SettingsFrame title={t('settings.voiceprint')}>
      <VoiceprintSection key={featureId} featureId={featureId} />
    </SettingsFrame>
  );
}
