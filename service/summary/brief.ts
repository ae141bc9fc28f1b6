import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import type { SummarizeDocument, SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import type { Decision } from '#schema/agent/summary/v1/section_notes_pb.ts';
import { TaskStatus, type TodoTask } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { statement } from '#ui/markdown/statement.ts';
import { drawPoints, height, width } from './drawPoints.ts';
import { sectionItems } from './sectionItems.ts';

const mostPoints = 5;

const isAgreed = ({ template }: SummarizeTemplate): boolean =>
  template.case === 'decisionsTemplate' || template.case === 'todoTemplate';

const isOpen = ({ status }: TodoTask): boolean =>
  status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED;

/** Leaves out what explains a task or decision. The page shows it below the picture. */
const withoutExplanation = <Entry extends TodoTask | Decision>(entry: Entry): Entry =>
  entry.title ? { ...entry, content: '', reason: '' } : entry;

/** Returns the content of a section without what says nothing by itself, such as the column titles of a table. */
function statementsOf({ template }: SummarizeTemplate): SummarizeTemplate['template'] {
  switch (template.case) {
    case 'todoTemplate': {
      const tasks = template.value.tasks.filter(isOpen).map(withoutExplanation);
      return { ...template, value: { ...template.value, tasks } };
    }
    case 'decisionsTemplate': {
      const decisions = template.value.decisions.map(withoutExplanation);
      return { ...template, value: { ...template.value, decisions } };
    }
    case 'tableTemplate':
      return { ...template, value: { ...template.value, columns: [] } };
    case 'flowchartTemplate':
      return { ...template, value: { ...template.value, edges: [] } };
    case 'knowledgeGraphTemplate':
      return { ...template, value: { ...template.value, edges: [] } };
    default:
      return template;
  }
}

/**
 * Returns the statements of a section, without completed tasks. From an outline, only the innermost items are used,
 * because the others are headings.
 */
function pointsIn(section: SummarizeTemplate): string[] {
  const items = sectionItems({ ...section, template: statementsOf(section) });
  const isInnermost = (index: number) => (items[index + 1]?.depth ?? 0) <= items[index]!.depth;
  const isOutline = section.template.case === 'fullContentTemplate';
  return items
    .filter(({ depth }, index) => (isOutline ? isInnermost(index) : depth === 0))
    .map(({ text }) => markdownPlainText(statement(text)))
    .filter(Boolean);
}

/** Returns the most important points of a summary. Decisions and tasks come first. */
function pointsOf({ templates, title }: SummarizeDocument): string[] {
  const others = templates.filter((section) => !isAgreed(section));
  const points = new Set([...templates.filter(isAgreed), ...others].flatMap(pointsIn));
  return points.size > 0 ? [...points].slice(0, mostPoints) : [title];
}

/** Returns a picture with the most important points of a summary. */
export const executiveBrief = (
  { documentRevision, speakerMapRevision }: Run,
  document: SummarizeDocument,
): ExecutiveBriefArtifact => {
  const points = pointsOf(document);
  const value = new TextEncoder().encode(drawPoints(points));
  return create(ExecutiveBriefArtifactSchema, {
    image: { contentType: 'image/svg+xml', location: { case: 'inlineContent', value } },
    width,
    height,
    altText: points.join('\n'),
    sourceDocumentRevision: documentRevision,
    speakerMapRevision,
  });
};
