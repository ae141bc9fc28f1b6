import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import { wrapLines } from '#base/wrapLines.ts';
import { pictureFonts } from '#i18n/hanFonts.ts';
import { printable } from '#models/export/printable.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { sectionsInBlocks } from './blocks.ts';

const [width, height] = [1200, 400];
const mostPoints = 3;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** Chinese, Japanese and Korean letters are twice as wide as others. */
const widthOf = (text: string) => text.length + (text.match(/[\u1100-\uffdc]/g)?.length ?? 0);

const linesOf = (text: string, longest: number, most: number): string[] =>
  wrapLines(text, (line) => widthOf(line) <= longest, most);

interface Letters {
  title: { size: number; line: number; longest: number };
  point: { size: number; line: number; longest: number };
}

const letters: Letters = {
  title: { size: 42, line: 54, longest: 44 },
  point: { size: 28, line: 58, longest: 74 },
};

/** On a phone, where the card is a quarter as wide. */
const largeLetters: Letters = {
  title: { size: 66, line: 78, longest: 27 },
  point: { size: 46, line: 70, longest: 42 },
};

/** The name, and as many of the points as there is room for below it. */
function drawText(name: string, points: string[], { title, point }: Letters): string {
  const lines = linesOf(name, title.longest, 2);
  const shown = points.slice(0, Math.floor((height - 80 - lines.length * title.line) / point.line));
  const taken = lines.length * title.line + 16 + shown.length * point.line;
  const start = Math.round((height - taken) / 2 + title.size);
  const top = start + lines.length * title.line + 16;
  const titleRows = lines.map(
    (line, index) =>
      `<text x="64" y="${start + index * title.line}" font-size="${title.size}" font-weight="700">${escapeXml(line)}</text>`,
  );
  const rows = shown.map(
    (text, index) =>
      `<circle cx="72" cy="${top + index * point.line - point.size / 3}" r="${point.size / 6}" opacity="0.5"/>
<text x="96" y="${top + index * point.line}" font-size="${point.size}">${escapeXml(linesOf(text, point.longest, 1)[0]!)}</text>`,
  );
  return [...titleRows, ...rows].join('\n');
}

/** The name of a moment and the first points of its summary on one card, in greys that suit every theme. */
function drawCard(name: string, document: SummarizeDocument): string {
  const points = sectionsInBlocks(document.templates)
    .filter(({ kind, depth }) => kind === 'item' && depth === 0)
    .slice(0, mostPoints)
    .map(({ text }) => text);
  const family = pictureFonts(name + points.join(''));
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="${family}">
<style>svg{fill:#262626}.ground{fill:#f5f5f4}@media (prefers-color-scheme:dark){svg{fill:#ececec}.ground{fill:#2b2b2a}}
.small{display:none}@media (max-width:520px){.small{display:inline}.large{display:none}}</style>
<rect class="ground" width="${width}" height="${height}"/>
<g class="large">${drawText(name, points, letters)}</g>
<g class="small">${drawText(name, points, largeLetters)}</g>
</svg>`;
}

/** A summary as one picture. */
export const executiveBrief = (
  { documentRevision, speakerMapRevision }: Run,
  document: SummarizeDocument,
  momentTitle = '',
): ExecutiveBriefArtifact => {
  const name = nameOfMoment(momentTitle, document.title);
  const value = new TextEncoder().encode(drawCard(name, document));
  return create(ExecutiveBriefArtifactSchema, {
    image: { contentType: 'image/svg+xml', location: { case: 'inlineContent', value } },
    width,
    height,
    altText: name,
    sourceDocumentRevision: documentRevision,
    speakerMapRevision,
  });
};
