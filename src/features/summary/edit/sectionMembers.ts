/** Special members of a section's `template_json`. The form offers every member that `hiddenMembers` doesn't name. */

/** Members that identify an entry of a list, also when two versions of the list are merged. */
export const entryIds = [
  'id',
  'taskId',
  'nodeId',
  'riskIssueId',
  'conflictId',
  'participantId',
  'knowledgePointId',
  'exampleId',
  'practiceItemId',
  'optionId',
  'columnId',
  'rowId',
];

/** Members that the service sets with each change. */
export const changeMarks = ['revision', 'origin', 'lastEditedAt'];

/** Members that the form never offers: ids, evidence, references, and what else the user can't change in a form. */
export const hiddenMembers = [
  ...entryIds,
  ...changeMarks,
  'templateId',
  'needsReview',
  'sources',
  'source',
  'userId',
  'assigneeUserId',
  'ownerUserId',
  'assigneeSpeaker',
  'speakerId',
  'fromNodeId',
  'toNodeId',
  'prerequisiteKnowledgePointIds',
  'relatedKnowledgePointIds',
  'externalTask',
  'presentation',
  'causalStatus',
];

/**
 * Lists whose entries stay when the user clears their texts: other entries refer to them, and an arrow of a flowchart
 * needs no text.
 */
export const lastingLists = ['nodes', 'edges', 'columns', 'options'];
