import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { DirectVoiceprintRecorder } from '../recorder/DirectVoiceprintRecorder.tsx';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import type { Enrollment } from './useEnrollmentSlots.ts';

/** Each sample of a new voiceprint has its own instruction, so that the samples cover different situations. */
const instructions = [
  'voiceprintEnrollment.near',
  'voiceprintEnrollment.meeting',
  'voiceprintEnrollment.natural',
] as const;

interface SlotRecorderProps extends Omit<VoiceprintRecorderProps, 'mergeTarget' | 'replaceTarget'> {
  enrollment: Enrollment;
  /** Number of the sample to record. */
  slot: number;
  /** Voiceprint to which the sample is added. Undefined for a new voiceprint. */
  target?: Voiceprint;
  /** Id of the person to whom the voice belongs, if this person is among the people around the user. */
  relationId?: string;
}

/** Records one sample of an enrollment, and sends the sample to the service. */
export function SlotRecorder({
  enrollment: { flow, step, assess },
  slot,
  target,
  relationId,
  ...recorder
}: SlotRecorderProps) {
  const { t } = useTranslation();
  const instruction = target ? 'voiceprintEnrollment.append' : instructions[slot - 1]!;
  /** Whether the user speaks freely, so that the recorder shows the instruction in place of a text to read aloud. */
  const isFree = instruction === 'voiceprintEnrollment.natural';
  const assessmentId = flow?.slots.find((each) => each.slot === slot)?.assessment?.id;
  return (
    <>
      {!isFree && (
        <p className="text-sm text-muted">
          {t(instruction)} {target && t('voiceprintEnrollment.retain')}
        </p>
      )}
      <DirectVoiceprintRecorder
        {...recorder}
        // Reset the recorder for each sample, and if a sample must be recorded again.
        key={`${slot} ${assessmentId}`}
        mergeTarget={target}
        samplePrompt={isFree ? t(instruction) : undefined}
        // The first sample has decided whose voice this is.
        {...(flow && {
          defaultDisplayName: flow.displayName || recorder.defaultDisplayName,
          defaultSubject: flow.subject ?? 'other',
          identityLocked: true,
          subjectLocked: true,
        })}
        // The button outside the recorder now confirms the samples that the service has accepted.
        {...(step === 'confirm' && { submitFormId: undefined, onNavigationChange: undefined })}
        onSample={(sample) => assess({ ...sample, link_relation_id: relationId }, slot)}
      />
    </>
  );
}
