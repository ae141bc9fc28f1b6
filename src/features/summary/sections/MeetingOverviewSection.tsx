/*
 * Shows the facts of a meeting in a fixed order: objective, a row with start and duration, then
 * the participants. Each part depends on its own data, so a sparse record gives a shorter section
 * inside the same frame.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { formatSummaryDateTime } from '../text/summaryDates.ts';
import { ToneChip } from '../text/ToneChip.tsx';
import { ParticipantList } from './ParticipantList.tsx';

/**
 * In milliseconds. The duration is divided by this and rounded to whole minutes: 5,430,000 ms
 * gives 90.5, shown as 91.
 */
const minute = 60_000;

interface MeetingOverviewSectionProps {
  section: SummarySection<'meeting_overview'>;
  /** Set when the participants are shown elsewhere. */
  hideParticipants?: boolean;
}

/** Shows the purpose, time and participants of a meeting. */
export function MeetingOverviewSection({
  section,
  hideParticipants = false,
}: MeetingOverviewSectionProps) {
  const { t } = useTranslation();
  // The participants are checked for length here, although the list handles an empty array itself,
  // because otherwise the bordered box around it would remain.
  const { objective, started_at, duration_ms, participants } = section;
  return (
    <SummarySectionShell section={section}>
      {objective && (
        <p className="wrap-anywhere whitespace-pre-line">
          <AnnotatedField of={section} field="objective" />
        </p>
      )}
      {(started_at || duration_ms) && (
        <div className="vl-summary-tags">
          {started_at && (
            <ToneChip>
              {t('summary.startsAt', { time: formatSummaryDateTime(started_at) })}
            </ToneChip>
          )}
          {duration_ms && (
            <ToneChip>
              {t('datetime.durationMinutes', { n: Math.round(duration_ms / minute) })}
            </ToneChip>
          )}
        </div>
      )}
      {!hideParticipants && participants.length > 0 && (
        <div className="border-t border-line pt-3">
          <ParticipantList participants={participants} />
        </div>
      )}
    </SummarySectionShell>
  );
}
