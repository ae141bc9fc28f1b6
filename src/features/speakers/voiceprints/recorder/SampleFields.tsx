import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { SpeakerSubjectPicker } from '../../SpeakerSubjectPicker.tsx';

const longestName = 60;

export interface SampleIdentity {
  name: string;
  /** Name of the sample. `name` is the name of the person. */
  label: string;
  subject: 'self' | 'other';
}

interface SampleFieldsProps {
  identity: SampleIdentity;
  onChange: (identity: SampleIdentity) => void;
  /** Set if the sample is added to an existing voiceprint, so that the person is already known. */
  hasTarget: boolean;
  identityLocked: boolean;
  subjectLocked: boolean;
  readOnly: boolean;
}

/** Fields for the name of a voice sample and the person who speaks. */
export function SampleFields({
  identity,
  onChange,
  hasTarget,
  identityLocked,
  subjectLocked,
  readOnly,
}: SampleFieldsProps) {
  const { t } = useTranslation();
  return (
    <>
      {!hasTarget && (
        <TextField
          label={t('settings.vpNamePlaceholder')}
          value={identity.name}
          maxLength={longestName}
          readOnly={readOnly}
          disabled={identityLocked}
          onChange={(event) => onChange({ ...identity, name: event.target.value })}
        />
      )}
      <TextField
        label={t('settings.vpSampleLabelPlaceholder')}
        value={identity.label}
        maxLength={longestName}
        readOnly={readOnly}
        onChange={(event) => onChange({ ...identity, label: event.target.value })}
      />
      {!hasTarget && !subjectLocked && (
        <div className="grid gap-1.5">
          <span className="vl-label">{t('settings.vpSubjectLabel')}</span>
          <SpeakerSubjectPicker
            subject={identity.subject}
            disabled={readOnly}
            onChange={(subject) => onChange({ ...identity, subject })}
          />
        </div>
      )}
    </>
  );
}
