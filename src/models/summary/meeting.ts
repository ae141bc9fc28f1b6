/*
 * Reads the overview of a meeting, its risks and issues, and its conflicts into plain records.
 * Enum values become words, and each reader chooses its own word for values that have none. Names
 * come from the speaker map where possible, and a review flag on the section applies to all of its
 * participants, risks or conflicts.
 */
import { t } from '#i18n/texts.ts';
import {
  ConflictStatus,
  ConflictType,
  MeetingAttendanceStatus,
  MeetingParticipantRole,
  RiskIssueSeverity,
  RiskIssueStatus,
  RiskIssueType,
} from '#schema/agent/summary/v1/section_meeting_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { ifAny, annotatedRecord } from './annotatedTexts.ts';
import type { SectionReaders } from './sectionReader.ts';

/** Reads the sections about a meeting, its risks and its conflicts. */
export const meetingSections: SectionReaders<
  'meetingOverviewTemplate' | 'risksIssuesTemplate' | 'conflictsTemplate'
> = {
  // A duration of zero, which is also what a message without one holds, becomes undefined, so that
  // the page doesn't get a meeting of 0 ms; 60000 stays 60000. The annotations of the objective
  // belong to the section itself, where mapSummaryTemplate joins them with those of the title.
  meetingOverviewTemplate: (template, { textOf, nameOf, idOf, needsReview }) => ({
    kind: 'meeting_overview',
    ...annotatedRecord({ objective: textOf(template, 'objective') }),
    started_at: timestampToIso(template.startedAt),
    duration_ms: Number(template.durationMs) || undefined,
    participants: template.participants.map((participant, index) => ({
      ...annotatedRecord({ name: nameOf(participant.speakerRef, participant.displayName) }),
      id: idOf(participant.participantId, 'participant', index),
      role: enumWord(MeetingParticipantRole, participant.role) ?? 'unknown',
      attendance: enumWord(MeetingAttendanceStatus, participant.attendanceStatus) ?? 'unknown',
      needs_review: participant.needsReview || needsReview,
    })),
  }),

  // The owner is the linked speaker's name, or else the display name that was sent, or undefined
  // if there is neither. A missing severity or status becomes 'unknown', but a missing type counts
  // as 'risk', so the two can't be told apart later.
  risksIssuesTemplate: ({ items }, { textOf, nameOf, evidence, idOf, needsReview }) => ({
    kind: 'risks_issues',
    items: items.map((item, index) => ({
      ...annotatedRecord({
        title: textOf(item, 'title'),
        description: textOf(item, 'description'),
        impact: ifAny(textOf(item, 'impact')),
        mitigation: ifAny(textOf(item, 'mitigation')),
        owner: ifAny(nameOf(item.ownerSpeaker, item.ownerDisplayName)),
      }),
      id: idOf(item.riskIssueId, 'risk', index),
      type: enumWord(RiskIssueType, item.type) ?? 'risk',
      severity: enumWord(RiskIssueSeverity, item.severity) ?? 'unknown',
      status: enumWord(RiskIssueStatus, item.status) ?? 'unknown',
      due_at: timestampToIso(item.dueAt),
      sources: item.sources.map(evidence),
      needs_review: item.needsReview || needsReview,
    })),
  }),

  // A position without a known speaker gets a general name in the user's language, so `speaker` is
  // filled in even for an empty position. Positions have no ids or review flags of their own. A
  // conflict without a status counts as 'open'.
  conflictsTemplate: ({ conflicts }, { textOf, nameOf, evidence, idOf, needsReview }) => ({
    kind: 'conflicts',
    conflicts: conflicts.map((conflict, index) => ({
      ...annotatedRecord({
        title: textOf(conflict, 'title'),
        description: textOf(conflict, 'description'),
        resolution: ifAny(textOf(conflict, 'resolution')),
      }),
      id: idOf(conflict.conflictId, 'conflict', index),
      type: enumWord(ConflictType, conflict.type) ?? 'viewpoint',
      status: enumWord(ConflictStatus, conflict.status) ?? 'open',
      positions: conflict.positions.map((position) =>
        annotatedRecord({
          speaker: nameOf(position.speaker, t('summary.speakerFallback')),
          position: textOf(position, 'position'),
          rationale: ifAny(textOf(position, 'rationale')),
        }),
      ),
      sources: conflict.sources.map(evidence),
      needs_review: conflict.needsReview || needsReview,
    })),
  }),
};
