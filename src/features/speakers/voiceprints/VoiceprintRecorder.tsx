/*
 * Asks the service for its capabilities and then mounts one of two recorders. Until the answer is
 * there, a loading text stands in their place, so the user can't begin in one recorder and have it
 * replaced by the other. Both take the same props, so callers needn't know which one runs.
 */
import { useTranslation } from '#i18n/texts.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { voiceprintApi } from './api.ts';
import { AssessedVoiceprintRecorder } from './enrollment/AssessedVoiceprintRecorder.tsx';
import { DirectVoiceprintRecorder } from './recorder/DirectVoiceprintRecorder.tsx';
import type { VoiceprintRecorderProps } from './recorder/recorderProps.ts';

/** Records a voice and creates a voiceprint, with or without a check of each sample, depending on the service. */
export function VoiceprintRecorder(props: VoiceprintRecorderProps) {
  const { t } = useTranslation();
  // The signal is passed on so that the request can be cancelled.
  const capabilities = useLoaded('capabilities', (signal) =>
    voiceprintApi.getVoiceprintReviewCapabilities(signal),
  );
  return (
    <LoadedView
      loaded={capabilities}
      variant="inline"
      placeholder={<output className="text-muted">{t('common.loading')}</output>}
    >
      {({ assessed_enrollment_supported }) =>
        assessed_enrollment_supported ? (
          <AssessedVoiceprintRecorder {...props} />
        ) : (
          <DirectVoiceprintRecorder {...props} />
        )
      }
    </LoadedView>
  );
}
