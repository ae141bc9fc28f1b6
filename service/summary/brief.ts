import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import { wrapLines } from '#base/wrapLines.ts';
import { pictureFonts } from '#i18n/hanFonts.ts';
import { printable } from '#models/export/printable.ts';
import type { SummarizeDocument, SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import type { Decision } from '#schema/agent/summary/v1/section_notes_pb.ts';
import { TaskStatus, type TodoTask } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { statement } from '#ui/markdown/statement.ts';
import { sectionsInBlocks } from './blocks.ts';

const [width, height] = [1200, 400];
const mostPoints = 5;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** Returns the width of a text. Chinese, Japanese and Korean characters are twice as wide as others. */
const widthOf = (text: string) => text.length + (text.match(/[\u1100-\uffdc]/g)?.length ?? 0);

interface Letters {
  size: number;
  line: number;
  /** Space below each point. */
  gap: number;
  /** Number of letters that fit on a line. */
  longest: number;
}

const letters: Letters = { size: 28, line: 38, gap: 20, longest: 74 };

/** Letters for a picture of half the width, for example beside the question who spoke. */
const mediumLetters: Letters = { size: 38, line: 50, gap: 16, longest: 54 };

/** Letters for phones, where the picture is only a quarter as wide. They are 16 pixels high there. */
const largeLetters: Letters = { size: 60, line: 76, gap: 34, longest: 34 };

/** Draws as many points as fit into the picture. A point is cut only if it fills the whole picture. */
function drawPoints(points: string[], { size, line, gap, longest }: Letters): string {
  const room = height - 60;
  const heightOf = (shown: string[][]) => shown.flat().length * line + shown.length * gap;
  const shown = points.map((point) =>
    wrapLines(point, (text) => widthOf(text) <= longest, Math.floor(room / line)),
  );
  while (heightOf(shown) - gap > room) shown.pop();
  const top = (height - heightOf(shown) + gap + line + 0.7 * size) / 2;
  const rows = shown.map((lines, index) => {
    const y = Math.round(top + heightOf(shown.slice(0, index)));
    const spans = lines.map(
      (text, index) => `<tspan x="96" y="${y + index * line}">${escapeXml(text)}</tspan>`,
    );
    return `<circle cx="72" cy="${y - size / 3}" r="${size / 6}" opacity="0.5"/>
<text font-size="${size}">${spans.join('')}</text>`;
  });
  return rows.join('\n');
}

const isAgreed = ({ template }: SummarizeTemplate): boolean =>
  template.case === 'decisionsTemplate' || template.case === 'todoTemplate';

const isOpen = ({ status }: TodoTask): boolean =>
  status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED;

/** Leaves out what explains a task or decision. The page shows it below the picture. */
const withoutExplanation = <Entry extends TodoTask | Decision>(entry: Entry): Entry =>
  entry.title ? { ...entry, content: '', reason: '' } : entry;

/**
 * Returns the statements of a section, without completed tasks. From an outline, only the innermost items are used,
 * because the others are headings.
 */
function pointsIn(section: SummarizeTemplate): string[] {
  const { template } = section;
  const tasks = template.case === 'todoTemplate' ? template.value.tasks.filter(isOpen) : [];
  const decisions = template.case === 'decisionsTemplate' ? template.value.decisions : [];
  // The column titles of a table and the labels in a flowchart say nothing by themselves.
  const value = {
    ...template.value,
    columns: [],
    edges: [],
    tasks: tasks.map(withoutExplanation),
    decisions: decisions.map(withoutExplanation),
  };
  const statements = { ...section, template: { ...template, value } } as SummarizeTemplate;
  const items = sectionsInBlocks([statements]).filter(({ kind }) => kind === 'item');
  const isOutline = template.case === 'fullContentTemplate';
  return items
    .filter(({ depth }, index) =>
      isOutline ? (items[index + 1]?.depth ?? 0) <= depth : depth === 0,
    )
    .map(({ text }) => markdownPlainText(statement(text)))
    .filter(Boolean);
}

/** Returns the most important points of a summary. Decisions and tasks come first. */
function pointsOf({ templates, title }: SummarizeDocument): string[] {
  const others = templates.filter((section) => !isAgreed(section));
  const points = new Set([...templates.filter(isAgreed), ...others].flatMap(pointsIn));
  return points.size > 0 ? [...points].slice(0, mostPoints) : [title];
}

/** Draws the points as an SVG picture, in greys that suit every theme. */
function drawCard(points: string[]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="${pictureFonts(points.join(''))}">
<style>svg{fill:#262626}.ground{fill:#fff}@media (prefers-color-scheme:dark){svg{fill:#ececec}.ground{fill:#000}}
.small,.medium{display:none}
@media (max-width:600px){.medium{display:inline}.large{display:none}}
@media (max-width:450px){.small{display:inline}.medium{display:none}}</style>
<rect class="ground" width="${width}" height="${height}"/>
<g class="large">${drawPoints(points, letters)}</g>
<g class="medium">${drawPoints(points, mediumLetters)}</g>
<g class="small">${drawPoints(points, largeLetters)}</g>
</svg>`;
}

/** Returns a picture with the most important points of a summary. */
export const executiveBrief = (
  { documentRevision, speakerMapRevision }: Run,
  document: SummarizeDocument,
): ExecutiveBriefArtifact => {
  const points = pointsOf(document);
  const value = new TextEncoder().encode(drawCard(points));
  return create(ExecutiveBriefArtifactSchema, {
    image: { contentType: 'image/svg+xml', location: { case: 'inlineContent', value } },
    width,
    height,
    altText: points.join('\n'),
    sourceDocumentRevision: documentRevision,
    speakerMapRevision,
  });
};
