import { useTranslation } from '#i18n/texts.ts';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import {
  closeVoiceprintEnrollmentPrompt,
  useVoiceprintEnrollmentPrompt,
} from './enrollmentPrompt.ts';

/**
 * An undefined `failure` means that the code is still loading. Otherwise loading has failed, and
 * the user can try again.
 */
function RecorderStandIn({ failure, onRetry }: StandInProps) {
  const { t } = useTranslation();
  if (failure === undefined) return <output className="text-muted">{t('common.loading')}</output>;
  return <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />;
}

/**
 * The dynamic import keeps the recorder out of the code that is loaded with this sheet, which may
 * never be opened.
 */
const AssessedVoiceprintRecorder = lazyPart(
  'voiceprint-recorder',
  async () =>
    (await import('./enrollment/AssessedVoiceprintRecorder.tsx')).AssessedVoiceprintRecorder,
  RecorderStandIn,
);

/**
 * Asks the user for voice samples. Any part of the application can open this sheet with `requestVoiceprintEnrollment`.
 */
export function VoiceprintEnrollmentSheet() {
  const { t } = useTranslation();
  // Without a prompt the sheet is closed and the recorder isn't mounted. The prompt's id is also
  // the recorder's key, so another prompt starts with a fresh recorder. Closing by hand passes
  // only the id, whereas a completed flow also passes the voiceprint and the flow's id. A flow
  // that ends without a result leaves the sheet open.
  const prompt = useVoiceprintEnrollmentPrompt((state) => state.prompt);
  return (
    <FloatingSheet
      open={prompt !== undefined}
      onClose={() => prompt && closeVoiceprintEnrollmentPrompt(prompt.id)}
      title={t('voiceprintEnrollment.title')}
      width={520}
    >
      {/* The user has only marked a speaker as themselves, so explain why they should now read a text aloud. */}
      {prompt?.input.source_kind === 'moment' && prompt.input.subject === 'self' && (
        <p className="mb-5 text-muted">
          {t(
            prompt.captureOnly
              ? 'voiceprintEnrollment.purpose'
              : 'voiceprintEnrollment.purposeWithSample',
          )}
        </p>
      )}
      {prompt && (
        <AssessedVoiceprintRecorder
          key={prompt.id}
          initialSample={prompt.input}
          captureOnly={prompt.captureOnly}
          mergeTarget={prompt.target}
          defaultDisplayName={prompt.input.display_name}
          defaultSubject={prompt.input.subject}
          identityLocked
          subjectLocked
          onRegistered={() => {}}
          onFlowCompleted={({ id, result }) =>
            result && closeVoiceprintEnrollmentPrompt(prompt.id, { voiceprint: result, flowId: id })
          }
        />
      )}
    </FloatingSheet>
  );
}
