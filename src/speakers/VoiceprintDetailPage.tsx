/*
 * Shows the voiceprint section for the feature named in the query, inside the frame of the
 * recording settings.
 */
import '#unbuilt.ts';
import { Navigate, useSearchParams } from 'react-router';
import { appRoutes } from '#app/paths.ts';
import { RecordingSettingsFrame } from '#pages/settings/RecordingSettingsFrame.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { VoiceprintSection } from './VoiceprintSection.tsx';

export default function VoiceprintDetailPage() {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  const featureId = query.get('feature')?.trim();
  // A missing, empty or blank `feature` leads back to the recording settings. `replace` keeps this
  // address out of the history, so Back doesn't land on the redirect again.
  if (!featureId) return <Navigate to={appRoutes.settingsRecording} replace />;
  return (
    <RecordingSettingsFrame title={t('settings.voiceprint')}>
      <VoiceprintSection featureId={featureId} />
    </RecordingSettingsFrame>
  );
}
