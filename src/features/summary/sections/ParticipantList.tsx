/*
 * Shows participants as coloured chips in a labelled group, each with a name and any notable role
 * or attendance.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ParticipantItem } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import '../text/summaryText.css';

export function ParticipantList({ participants }: { participants: readonly ParticipantItem[] }) {
  const { t } = useTranslation();
  // Runs before the check for an empty list because React needs the same hooks in each render.
  const toneOf = useToneClass(participants.map(({ name }) => speakerLabel(name)));
  if (participants.length === 0) return null;
  const label = t('summary.participants');

  // Other roles and attendance values give an empty string, which the filter removes. A host who
  // was partly present gets two details, joined to the name with dots.
  function detailsOf({ role, attendance }: ParticipantItem): string[] {
    return [
      role === 'host' ? t('labels.role.host') : '',
      attendance === 'absent' || attendance === 'partial'
        ? t(`labels.attendance.${attendance}`)
        : '',
    ].filter(Boolean);
  }
  return (
    <div role="group" aria-label={label} className="vl-summary-participants">
      <span aria-hidden className="mr-1 text-xs font-medium text-muted">
        {label}
      </span>
      {participants.map((participant) => {
        // Must be formed as in the list passed to `useToneClass`, so that the tone is looked up
        // under the same name.
        const name = speakerLabel(participant.name);
        return (
          <span key={participant.id} className={cn('vl-participant-chip', toneOf(name))}>
            <span aria-hidden className="vl-participant-chip__dot" />
            {[name, ...detailsOf(participant)].join(' · ')}
          </span>
        );
      })}
    </div>
  );
}
