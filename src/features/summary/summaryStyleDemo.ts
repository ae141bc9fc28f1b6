/*
 * Builds a sample summary from translated texts, so that a level of detail can be shown without a
 * real recording. The texts are put into the shape of a document reply and go through the same
 * parser as replies, so the result is an ordinary summary document. The ids are fixed, or made
 * from the level or an index, and thus stay the same from call to call.
 */
import { textGroup } from '#i18n/texts.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { parseSummaryDocumentReply } from './documents/documentReply.ts';

interface Passage {
  title: string;
  content: string;
}

/**
 * Has to match the groups in the translations, as the cast below switches off the compiler's
 * check. Only the context may be missing, and its section is then left out.
 */
interface DemoTexts {
  context?: Passage;
  decision: Passage;
  tasksTitle: string;
  tasks: Record<string, { content: string; assignee: string }>;
  risk: Passage;
}

/** Returns an example of a summary with this level of detail, in the language of the interface. */
export function buildSummaryStyleDemo(
  level: SummaryDetailLevel,
  example = 'summaryStyle',
): SummaryDocument {
  // With the default example, the key is "onboard.summaryStyle." followed by the level.
  const texts = textGroup(`onboard.${example}.${level}`) as unknown as DemoTexts;
  const { context, decision, tasksTitle, tasks, risk } = texts;
  return parseSummaryDocumentReply({
    document: {
      documentId: `summary-style-demo-${level}`,
      revision: '1',
      templates: [
        ...(context
          ? [
              {
                templateId: 'demo-context',
                title: context.title,
                fullContentTemplate: { fullContent: context.content },
              },
            ]
          : []),
        {
          templateId: 'demo-decisions',
          title: decision.title,
          decisionsTemplate: { decisions: [{ title: decision.content }] },
        },
        {
          templateId: 'demo-tasks',
          title: tasksTitle,
          todoTemplate: {
            tasks: Object.values(tasks).map(({ content, assignee }, index) => ({
              taskId: `demo-task-${index}`,
              content,
              assigneeDisplayName: assignee,
              status: 'TASK_STATUS_PENDING',
            })),
          },
        },
        {
          templateId: 'demo-risks',
          title: risk.title,
          risksIssuesTemplate: { items: [{ riskIssueId: 'demo-login-risk', title: risk.content }] },
        },
      ],
    },
  });
}
