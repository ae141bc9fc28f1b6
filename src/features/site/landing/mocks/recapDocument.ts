/*
 * Builds the summary document for the card at the end of the live summary scene. Its texts come
 * from the same translations as the growing tree, and each decision, task and risk cites the
 * spoken lines in `said` as its sources. The due date is worked out from the current time on every
 * call.
 */
import type { Translate } from '#i18n/texts.ts';
import type { EvidenceSource, SummaryDocument } from '#models/summary/records.ts';

/**
 * Spread into each section. `as const` keeps 'generated' as a literal type instead of widening it
 * to string.
 */
const generated = { origin: 'generated', needs_review: false, template_json: {} } as const;

/** Returns the next 14 August. The scene mentions this date as a deadline, so it must be in the future. */
function nextDueDate(): string {
  const now = new Date();
  // Months count from 0, so 7 is August. The hour is 23 in local time, so on 14 August itself the
  // deadline stays in this year until late evening.
  const due = new Date(now.getFullYear(), 7, 14, 23);
  // On 15 August 2030, for example, the date has passed and moves to 14 August 2031.
  if (due < now) due.setFullYear(due.getFullYear() + 1);
  return due.toISOString();
}

/** Returns the finished summary that the scene ends with. */
export function buildRecapDocument(
  t: Translate,
  said: readonly [EvidenceSource, EvidenceSource, EvidenceSource],
): SummaryDocument {
  return {
    document_id: 'promo-weekly',
    title: t('info.mock.summaryTitle'),
    language: '',
    revision: 1,
    sections: [
      {
        ...generated,
        id: 'promo-recap',
        kind: 'full_content',
        title: t('info.mock.recapHeading'),
        content: t('info.mock.recapText'),
        groups: [],
      },
      {
        ...generated,
        id: 'promo-decisions',
        kind: 'decisions',
        title: t('info.mock.decision'),
        decisions: [{ title: t('info.mock.decisionText'), content: '', sources: [said[0]] }],
      },
      {
        ...generated,
        id: 'promo-todo',
        kind: 'todo',
        title: t('info.mock.action'),
        tasks: [
          {
            id: 'promo-transcription',
            title: '',
            content: t('info.mock.actionText'),
            assignee: t('info.mock.speakerB'),
            status: 'pending',
            due_at: nextDueDate(),
            sources: [said[1]],
            needs_review: false,
          },
        ],
      },
      {
        ...generated,
        id: 'promo-risks',
        kind: 'risks_issues',
        title: t('info.mock.risk'),
        items: [
          {
            id: 'promo-integration',
            title: t('info.mock.riskText'),
            description: '',
            type: 'risk',
            severity: 'medium',
            status: 'open',
            needs_review: false,
            sources: [said[1], said[2]],
          },
        ],
      },
    ],
  };
}
