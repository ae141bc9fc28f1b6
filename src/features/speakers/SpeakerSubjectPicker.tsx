/*
 * Offers a two-way choice between the user and another person and reports it through `onChange`. A
 * `subject` of 'unspecified' matches neither tab, and the check in the handler narrows the type,
 * so the caller receives just 'self' or 'other'.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';

interface SpeakerSubjectPickerProps {
  subject: SpeakerSubjectName;
  onChange: (subject: 'self' | 'other') => void;
  disabled?: boolean;
}

/** Lets the user say whether a voice is their own. */
export function SpeakerSubjectPicker({ subject, onChange, disabled }: SpeakerSubjectPickerProps) {
  const { t } = useTranslation();
  return (
    <SegmentedTabs<SpeakerSubjectName>
      value={subject}
      onChange={(chosen) => chosen !== 'unspecified' && onChange(chosen)}
      tabs={[
        { value: 'self', label: t('common.speakerSelf') },
        { value: 'other', label: t('common.speakerOther') },
      ]}
      label={`${t('common.speakerSelf')} / ${t('common.speakerOther')}`}
      disabled={disabled}
    />
  );
}
