import type { Translate } from '#i18n/texts.ts';
import type { FieldOption } from './templateFields.ts';

/** Where the words for the values of an enumeration are. */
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

/** What a value of an enumeration is called: `TASK_STATUS_PENDING` is "pending" among the task statuses. */
export function enumLabel({ name, type = '' }: FieldOption, t: Translate): string {
  const shortType = type.slice(type.lastIndexOf('.') + 1);
  const prefix = shortType.replaceAll(/([a-z])([A-Z])/g, '$1_$2').toUpperCase();
  const value = name.replace(`${prefix}_`, '').toLowerCase();
  if (shortType === 'ContentItemType' && value === 'normal')
    return t('ui2.summaryTemplateEditing.normal');
  const label = t(`labels.${groups[shortType]}.${value}`, { defaultValue: '' });
  return label || t('ui2.summaryTemplateEditing.unspecified');
}
