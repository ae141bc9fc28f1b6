import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';

interface Source {
  transcriptRange?: { startMs?: string; durationMs?: string };
}

/** A part of a summary as JSON. A statement, such as a task or a row of a table, has sources. */
interface SummaryPart {
  [name: string]: unknown;
  sources?: Source[];
  source?: Source;
}

/** Fields without a source, such as titles. They are kept if a statement below them is kept. */
const headingNames = new Set([
  'templateId',
  'revision',
  'origin',
  'lastEditedAt',
  'title',
  'presentation',
  'columns',
]);

const endOf = ({ transcriptRange }: Source) =>
  transcriptRange
    ? Number(transcriptRange.startMs ?? 0) + Number(transcriptRange.durationMs ?? 0)
    : Infinity;

/**
 * Returns only those statements of a summary that are based on words before `endMs`. Returns undefined if there are
 * none.
 */
export function summaryUntil(
  document: SummarizeDocument,
  endMs: number,
): SummarizeDocument | undefined {
  /** Returns what may be shown of a value, or undefined. Outside of statements, only their headings are shown. */
  function shownOf(value: unknown, isInStatement: boolean): unknown {
    if (typeof value !== 'object' || value === null) return isInStatement ? value : undefined;
    if (Array.isArray(value)) {
      const items = value.flatMap((item) => shownOf(item, isInStatement) ?? []);
      return items.length > 0 ? items : undefined;
    }
    return shownPartOf(value as SummaryPart, isInStatement);
  }

  function shownPartOf(part: SummaryPart, isInStatement: boolean): SummaryPart | undefined {
    const sources = part.sources ?? (part.source ? [part.source] : []);
    if (sources.some((source) => endOf(source) > endMs)) return undefined;
    const isStatement = isInStatement || sources.length > 0;
    const fields = Object.entries(part);
    const shown = fields
      .map(([name, value]) => [name, shownOf(value, isStatement)] as const)
      .filter(([, value]) => value !== undefined);
    if (shown.length === 0) return undefined;
    const headings = isStatement ? [] : fields.filter(([name]) => headingNames.has(name));
    return Object.fromEntries([...headings, ...shown]);
  }

  const { templates, ...about } = toJson(SummarizeDocumentSchema, document) as SummaryPart;
  const shown = shownOf(templates, false);
  return shown ? fromJson(SummarizeDocumentSchema, { ...about, templates: shown }) : undefined;
}
