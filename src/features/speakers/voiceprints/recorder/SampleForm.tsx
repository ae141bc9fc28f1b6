/*
 * Turns a recorded sample and the entered names into one request, and sends it to `onSample` or to
 * `registerSample`. `prepare` builds the request on the first try, and `register` keeps it in
 * state, so that a retry repeats it unchanged. From then on the fields are read-only, because
 * later edits wouldn't be sent. The name and subject belong to the parent and thus survive a new
 * recording.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { randomUuid } from '#base/random.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import { Form } from '#ui/form/Form.tsx';
import type { useSaving } from '#ui/toast/useSaving.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import type { VoiceprintPcmSample } from './pcm.ts';
import { RecordedView } from './RecordedView.tsx';
import type { VoiceprintRecorderProps } from './recorderProps.ts';
import { registerSample, samplesToReplace } from './registerSample.ts';
import { SampleFields, type SampleIdentity } from './SampleFields.tsx';
import { isLongEnough } from './sampleRules.ts';

interface SampleFormProps extends VoiceprintRecorderProps {
  sample: VoiceprintPcmSample;
  identity: SampleIdentity;
  onIdentityChange: (identity: SampleIdentity) => void;
  saving: ReturnType<typeof useSaving>;
  /**
   * In the guide, the icon button in `RecordedView` calls this, otherwise the button at the
   * bottom, so the user sees exactly one of them.
   */
  onRedo: () => void;
  /** Receives the sample. If this is set, the form doesn't create a voiceprint itself. */
  onSample?: (sample: VoiceprintEnrollmentInput) => Promise<void>;
}

/** Request that saves a sample. Retries send the same request. */
interface Registration {
  input: VoiceprintEnrollmentInput;
  /**
   * Empty unless `replaceTarget` is set.
   */
  replacedSampleIds: string[];
}

/** Lets the user listen to a recorded sample, name it, and save it or record again. */
export function SampleForm({
  sample,
  identity,
  onIdentityChange,
  saving: { saving, save },
  onRedo,
  identityLocked = false,
  subjectLocked = false,
  onboarding = false,
  presentation,
  mergeTarget,
  replaceTarget,
  submitFormId,
  onRegistered,
  onSample,
}: SampleFormProps) {
  const { t } = useTranslation();
  const [registration, setRegistration] = useState<Registration>();
  const lifeSignal = useUnmountSignal();
  const isGuide = presentation === 'guide';
  // If both targets are set, the replacement wins.
  const target = replaceTarget ?? mergeTarget;
  // A target already identifies the person, so the name matters only for a new voiceprint. The
  // field for it is hidden if there is a target.
  const canSave =
    isLongEnough(sample) && (target !== undefined || normalizeName(identity.name) !== '');

  async function prepare(): Promise<Registration> {
    const { pcm, sample_rate } = sample;
    // The key is created once for each prepared request. Retries carry the same key, so that the
    // service can recognize them as one registration.
    const recorded = {
      pcm,
      sample_rate,
      sample_label: identity.label.trim(),
      idempotency_key: randomUuid(),
    };
    // Read before the new sample is sent, and kept for retries. Reading the list again after a
    // failed try could include a sample which that try had already added.
    const replacedSampleIds = replaceTarget ? await samplesToReplace(replaceTarget.feature_id) : [];
    if (target)
      return {
        input: { ...recorded, merge_into_feature_id: target.feature_id },
        replacedSampleIds,
      };
    const display_name = normalizeName(identity.name);
    // The fields are hidden during onboarding, so the user couldn't correct a different subject in
    // `identity`.
    const subject = onboarding ? 'self' : identity.subject;
    return { input: { ...recorded, display_name, subject }, replacedSampleIds };
  }

  async function register(): Promise<void> {
    // Taken before the first wait, so that it covers an unmount while the request is being
    // prepared.
    const signal = lifeSignal();
    const prepared = registration ?? (await prepare());
    if (signal.aborted) return;
    // Stored before sending, because a failure below must leave the request in place for the next
    // try.
    setRegistration(prepared);
    // Returns the promise, so that the form counts as saving until the receiver has finished, and
    // a failure there is shown like any other.
    if (onSample) return onSample(prepared.input);
    const voiceprint = await registerSample(prepared.input, prepared.replacedSampleIds);
    // If the form has gone by now, the voiceprint exists all the same, and only the callback is
    // skipped.
    if (!signal.aborted) onRegistered(voiceprint);
  }

  const failureText = (failure: unknown) =>
    failure instanceof UserFacingError
      ? failure.message
      : errorMessage(failure, t('common.saveFailed'));

  // The order matters: with `onSample` set, the label speaks of assessment even if there is a
  // merge target.
  const saveLabel = () => {
    if (onSample) return t('voiceprintEnrollment.assess');
    if (mergeTarget) return t('settings.vpAddSample');
    return t(onboarding ? 'onboard.voiceprintSave' : 'common.save');
  };

  // With `submitFormId`, the submit button lies outside this form and can't be disabled here, so
  // `canSave` is checked again on submit.
  return (
    <Form
      id={submitFormId}
      className="grid gap-4"
      onSubmit={async () => canSave && save(register, failureText)}
    >
      <RecordedView sample={sample} onRedo={isGuide ? onRedo : undefined} redoDisabled={saving} />
      {!onboarding && (
        <SampleFields
          identity={identity}
          onChange={onIdentityChange}
          hasTarget={target !== undefined}
          identityLocked={identityLocked}
          subjectLocked={subjectLocked}
          readOnly={saving || registration !== undefined}
        />
      )}
      {!(isGuide && submitFormId) && (
        <div className="flex flex-wrap gap-2">
          {!isGuide && (
            <Button variant="secondary" disabled={saving} onClick={onRedo}>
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
  );
}
