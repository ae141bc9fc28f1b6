import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';

interface Source {
  transcriptRange?: { startMs?: string; durationMs?: string };
}

interface Part {
  [name: string]: unknown;
  sources?: Source[];
  source?: Source;
}

/** Fields without a source, such as titles. A field is kept if a statement below it is kept. */
const headings = new Set([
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
  function keep(value: unknown, isProven: boolean): unknown {
    if (typeof value !== 'object' || value === null) return isProven ? value : undefined;
    if (Array.isArray(value)) {
      const kept = value.flatMap((each) => keep(each, isProven) ?? []);
      return kept.length > 0 ? kept : undefined;
    }
    const part = value as Part;
    const sources = part.sources ?? (part.source ? [part.source] : []);
    if (sources.some((source) => endOf(source) > endMs)) return undefined;
    const isStatement = isProven || sources.length > 0;
    const entries = Object.entries(part);
    const kept = entries.flatMap(([name, each]) => {
      const rest = keep(each, isStatement);
      return rest === undefined ? [] : [[name, rest] as const];
    });
    if (kept.length === 0) return undefined;
    const above = isStatement ? [] : entries.filter(([name]) => headings.has(name));
    return Object.fromEntries([...above, ...kept]);
  }

  const { templates, ...about } = toJson(SummarizeDocumentSchema, document) as Part;
  const kept = keep(templates, false);
  return kept ? fromJson(SummarizeDocumentSchema, { ...about, templates: kept }) : undefined;
}
