import type { Translate } from '#i18n/texts.ts';
import type { FieldOption } from './formField.ts';

/** The group of texts that contains the labels of each enum. */
const groups: Record<string, string> = {
  ContentItemType: 'contentItemKind',
  TaskStatus: 'taskStatus',
  FlowchartNodeType: 'nodeType',
  PracticeItemType: 'practiceType',
  PracticeDifficulty: 'practiceDifficulty',
  MeetingParticipantRole: 'role',
  MeetingAttendanceStatus: 'attendance',
  RiskIssueType: 'riskType',
  RiskIssueSeverity: 'riskSeverity',
  RiskIssueStatus: 'riskStatus',
  ConflictType: 'conflictKind',
  ConflictStatus: 'conflictState',
  KnowledgeGraphNodeType: 'kgNodeType',
};

/**
 * Returns the label of an enum value in the user's language. The label of `TASK_STATUS_PENDING` is
 * `labels.taskStatus.pending`.
 */
export function enumLabel({ name, type = '' }: FieldOption, t: Translate): string {
  const shortType = type.slice(type.lastIndexOf('.') + 1);
  const prefix = shortType.replaceAll(/([a-z])([A-Z])/g, '$1_$2').toUpperCase();
  const value = name.replace(`${prefix}_`, '').toLowerCase();
  if (shortType === 'ContentItemType' && value === 'normal')
    return t('ui2.summaryTemplateEditing.normal');
  const label = t(`labels.${groups[shortType]}.${value}`, { defaultValue: '' });
  return label || t('ui2.summaryTemplateEditing.unspecified');
}
