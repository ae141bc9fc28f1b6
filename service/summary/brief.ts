/*
 * Chooses up to five points of a summary and puts them into an SVG picture with an alternative
 * text. `pointsOf` sorts the sections and cleans the texts that `pointsIn` takes from each of
 * them, and `executiveBrief` draws the result. The revisions of the run are copied into the
 * artifact, so it shows which state of the document and the speakers it was made from.
 */
import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import type { SummarizeDocument, SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { TaskStatus, type TodoTask } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { create } from '#schema/runtime.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { statement } from '#ui/markdown/statement.ts';
import { drawPoints, height, width } from './drawPoints.ts';
import { sectionTexts } from './sectionTexts.ts';

const mostPoints = 5;

const isAgreed = ({ template }: SummarizeTemplate): boolean =>
  template.case === 'decisionsTemplate' || template.case === 'todoTemplate';

const isOpen = ({ status }: TodoTask): boolean =>
  status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED;

/** Returns the notes of a section, or the titles of its entries. */
function pointsIn(section: SummarizeTemplate): string[] {
  const { template } = section;
  if (template.case === 'fullContentTemplate') {
    const notes = template.value.sections.flatMap(({ items }) => items.map(({ text }) => text));
    // Notes without any items fall back to the texts of the whole section.
    return notes.length > 0 ? notes : sectionTexts(section);
  }
  // Tasks that are completed or cancelled are dropped. For other kinds of section, the entries are
  // the first array among the members of the template, or none if it has no array.
  const entries: { title?: string }[] =
    template.case === 'todoTemplate'
      ? template.value.tasks.filter(isOpen)
      : (Object.values(template.value ?? {}).find(Array.isArray) ?? []);
  return entries.flatMap(({ title }) => title || []);
}

/** Returns the most important points of a summary. Decisions and tasks come first. */
function pointsOf({ templates, title }: SummarizeDocument): string[] {
  // `filter` keeps the order of the document within both groups.
  const others = templates.filter((section) => !isAgreed(section));
  const texts = [...templates.filter(isAgreed), ...others].flatMap(pointsIn);
  // Repetitions are removed after the marks, so `**Go on**` and `Go on` count as one point. The
  // first one keeps its place.
  const points = new Set(texts.map((text) => markdownPlainText(statement(text))).filter(Boolean));
  // The cut comes last, so repeated points take up no room: seven texts with two repetitions still
  // give five points. Without any point, the title stands in.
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
