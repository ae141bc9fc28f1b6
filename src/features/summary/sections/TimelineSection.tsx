/*
 * Shows the events of a timeline section as a list, in the order in which the section holds them,
 * with their number in the shell. Each entry has a marker that is hidden from screen readers, and
 * a block that ties the event to its sources. Time and content are left out if empty, while the
 * title is always rendered.
 */
import type { SummarySection, TimelineItem } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { formatSummaryDateTime } from '../text/summaryDates.ts';
import './course.css';

/**
 * The time comes in two forms. If it is free text, such as "after lunch", it is shown as written
 * and can contain highlighted speakers, and otherwise it is formatted as a date and time.
 */
const Event = ({ event }: { event: TimelineItem }) => (
  <>
    {event.time && (
      <p className="vl-final-summary-timeline__time">
        {event.time_is_text ? (
          <AnnotatedField of={event} field="time" />
        ) : (
          formatSummaryDateTime(event.time)
        )}
      </p>
    )}
    <p className="vl-final-summary-timeline__title">
      <AnnotatedField of={event} field="title" />
    </p>
    {event.content && (
      <LineClampText
        text={event.content}
        annotation={event.speaker_text?.content}
        lines={3}
        className="text-muted"
      />
    )}
  </>
);

export const TimelineSection = ({ section }: { section: SummarySection<'timeline'> }) => (
  <SummarySectionShell section={section} count={section.events.length}>
    <ul className="vl-final-summary-timeline">
      {section.events.map((event, index) => (
        <li key={index} className="vl-final-summary-timeline__event">
          <span aria-hidden className="vl-final-summary-timeline__marker">
            <span className="vl-final-summary-timeline__dot" />
          </span>
          <EvidenceBlock sources={event.sources} className="vl-final-summary-timeline__body">
            <Event event={event} />
          </EvidenceBlock>
        </li>
      ))}
    </ul>
  </SummarySectionShell>
);
