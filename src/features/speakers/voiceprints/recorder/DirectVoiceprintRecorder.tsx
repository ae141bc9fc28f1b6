import { useEffect, useEffectEvent, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { normalizeName } from '#base/normalizeName.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { MicrophoneSelector } from '#features/microphone/choice/MicrophoneSelector.tsx';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import { Form } from '#ui/form/Form.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { ReadAloudCard } from './ReadAloudCard.tsx';
import { RecordedView } from './RecordedView.tsx';
import { RecorderButton } from './RecorderButton.tsx';
import type { VoiceprintRecorderProps } from './recorderProps.ts';
import { RecordingView } from './RecordingView.tsx';
import { registerSample, samplesToReplace } from './registerSample.ts';
import { SampleFields, type SampleIdentity } from './SampleFields.tsx';
import { shortestSample } from './sampleRules.ts';
import { useSampleRecording } from './useSampleRecording.ts';

interface DirectVoiceprintRecorderProps extends VoiceprintRecorderProps {
  /** Receives the sample. If this is set, the recorder doesn't create a voiceprint itself. */
  onSample?: (sample: VoiceprintEnrollmentInput) => Promise<void>;
  /** Topic to speak about, shown instead of a text to read aloud. */
  samplePrompt?: string;
}

/** Request that saves a sample. Retries send the same request. */
interface Registration {
  input: VoiceprintEnrollmentInput;
  replacedSampleIds: string[];
}

/** Records a voice sample and creates a voiceprint from it. */
export function DirectVoiceprintRecorder({
  defaultDisplayName = '',
  defaultSubject = 'self',
  identityLocked = false,
  subjectLocked = false,
  onboarding = false,
  presentation = 'default',
  mergeTarget,
  replaceTarget,
  submitFormId,
  samplePrompt,
  onNavigationChange,
  onRegistered,
  onSample,
}: DirectVoiceprintRecorderProps) {
  const { t } = useTranslation();
  const { start, stop, redo, ...recording } = useSampleRecording();
  const [identity, setIdentity] = useState<SampleIdentity>({
    name: defaultDisplayName,
    label: '',
    subject: defaultSubject,
  });
  const [registration, setRegistration] = useState<Registration>();
  const { saving, save } = useSaving();
  const lifeSignal = useUnmountSignal();

  const { phase, starting, sample } = recording;
  const guide = presentation === 'guide';
  const target = replaceTarget ?? mergeTarget;
  const isLongEnough = sample !== undefined && sample.duration_sec >= shortestSample;
  const canSave = isLongEnough && (target !== undefined || normalizeName(identity.name) !== '');

  const busy = saving || starting;
  const ready = isLongEnough && !saving;
  const reportProgress = useEffectEvent(() => onNavigationChange?.({ phase, busy, ready }));
  useEffect(() => reportProgress(), [phase, busy, ready]);

  async function prepare({ pcm, sample_rate }: NonNullable<typeof sample>): Promise<Registration> {
    const recorded = {
      pcm,
      sample_rate,
      sample_label: identity.label.trim(),
      idempotency_key: randomUuid(),
    };
    const replacedSampleIds = replaceTarget ? await samplesToReplace(replaceTarget.feature_id) : [];
    if (target)
      return {
        input: { ...recorded, merge_into_feature_id: target.feature_id },
        replacedSampleIds,
      };
    const display_name = normalizeName(identity.name);
    const subject = onboarding ? 'self' : identity.subject;
    return { input: { ...recorded, display_name, subject }, replacedSampleIds };
  }

  async function register(): Promise<void> {
    const signal = lifeSignal();
    const prepared = registration ?? (await prepare(sample!));
    if (signal.aborted) return;
    setRegistration(prepared);
    if (onSample) return onSample(prepared.input);
    const voiceprint = await registerSample(prepared.input, prepared.replacedSampleIds);
    if (!signal.aborted) onRegistered(voiceprint);
  }

  const failureText = (failure: unknown) =>
    failure instanceof UserFacingError
      ? failure.message
      : errorMessage(failure, t('common.saveFailed'));

  function recordAgain(): void {
    setRegistration(undefined);
    redo();
  }

  const saveLabel = () => {
    if (onSample) return t('voiceprintEnrollment.assess');
    if (mergeTarget) return t('settings.vpAddSample');
    return t(onboarding ? 'onboard.voiceprintSave' : 'common.save');
  };

  return (
    <div className="grid gap-4">
      {(guide || phase !== 'recorded') && (
        <ReadAloudCard
          prompt={samplePrompt}
          live={phase === 'recording' && !recording.interrupted}
        />
      )}
      {recording.error && <ErrorNotice message={recording.error} />}
      {phase === 'idle' && (
        <>
          <RecorderButton
            icon={<MicIcon size={16} />}
            label={t('settings.vpStart')}
            round={guide}
            loading={starting}
            onClick={() => void start()}
          />
          {recordingHostKind() === 'web' && !guide && (
            <MicrophoneSelector showMeter={false} disabled={starting} />
          )}
        </>
      )}
      {phase === 'recording' && <RecordingView recording={recording} guide={guide} onStop={stop} />}
      {sample && (
        <Form
          id={submitFormId}
          className="grid gap-4"
          onSubmit={async () => canSave && save(register, failureText)}
        >
          <RecordedView
            sample={sample}
            onRedo={guide ? recordAgain : undefined}
            redoDisabled={saving}
          />
          {!onboarding && (
            <SampleFields
              identity={identity}
              onChange={setIdentity}
              hasTarget={target !== undefined}
              identityLocked={identityLocked}
              subjectLocked={subjectLocked}
              readOnly={saving || registration !== undefined}
            />
          )}
          {!(guide && submitFormId) && (
            <div className="flex flex-wrap gap-2">
              {!guide && (
                <Button variant="secondary" disabled={saving} onClick={recordAgain}>
                  {t('settings.vpRedo')}
                </Button>
              )}
              {!submitFormId && (
                <Button type="submit" loading={saving} disabled={!canSave}>
                  {saveLabel()}
                </Button>
              )}
            </div>
          )}
        </Form>
      )}
    </div>
  );
}
