import type { Nodes } from 'mdast';
import { ExportFormat } from '#schema/vorlane/summary/v1/export_pb.ts';
import { readMarkdown } from '#ui/markdown/readMarkdown.ts';
import type { ExportedText } from './exportedText.ts';
import type { Paper } from './writePaper.ts';
import { writePaperApart } from './writePaperApart.ts';

/** Yields the positions of HTML elements in a text. */
function* elementsIn(node: Nodes): Generator<[start: number, end: number]> {
  if (node.type === 'html') yield [node.position!.start.offset!, node.position!.end.offset!];
  if ('children' in node) for (const child of node.children) yield* elementsIn(child);
}

/** Escapes HTML elements except line breaks, because they could run scripts when the file is shown as a web page. */
function escapeElements(markdown: string): string {
  // Don't parse texts without HTML, because parsing a long text is slow.
  if (!/<[a-z/!?]/i.test(markdown)) return markdown;
  let written = '';
  let end = 0;
  for (const [start, next] of elementsIn(readMarkdown(markdown))) {
    const element = markdown.slice(start, next);
    written += markdown.slice(end, start) + element.replace(/<(?!br\s*\/?>)/gi, '&lt;');
    end = next;
  }
  return written + markdown.slice(end);
}

interface FileKind {
  extension: string;
  mimeType: string;
  write(text: ExportedText): string | Uint8Array | Promise<Uint8Array>;
}

const asPaper =
  (kind: Paper['kind']) =>
  ({ paperMarkdown: markdown, flowcharts, language }: ExportedText) =>
    writePaperApart({ kind, markdown, flowcharts, language });

/** The formats of files with text. */
export const fileKinds: Partial<Record<ExportFormat, FileKind>> = {
  [ExportFormat.MARKDOWN]: {
    extension: 'md',
    mimeType: 'text/markdown; charset=utf-8',
    write: ({ markdown }) => escapeElements(markdown),
  },
  [ExportFormat.DOCX]: {
    extension: 'docx',
    mimeType: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    write: asPaper('docx'),
  },
  [ExportFormat.LONG_IMAGE]: {
    extension: 'png',
    mimeType: 'image/png',
    write: asPaper('png'),
  },
  [ExportFormat.PDF]: {
    extension: 'pdf',
    mimeType: 'application/pdf',
    write: asPaper('pdf'),
  },
};
