import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import './summaryText.css';

interface ParticipantChipProps {
  name: string;
  /** Role of the person. By default the assignee of a task. Empty to show only the name. */
  label?: string;
}

/** Shows a person's name in the colour that this person has in the whole summary. */
export function ParticipantChip({ name, label }: ParticipantChipProps) {
  const { t } = useTranslation();
  const toneOf = useToneClass();
  const shown = label ?? t('summary.assignee');
  const person = speakerLabel(name);
  return (
    <span className={cn('vl-participant-chip', toneOf(person))}>
      <span aria-hidden className="vl-participant-chip__dot" />
      <span>
        {shown && <span className="font-normal text-muted">{shown} </span>}
        {person}
      </span>
    </span>
  );
}
