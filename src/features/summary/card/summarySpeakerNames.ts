import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';

const nameFields = ['speaker', 'assignee', 'owner'];

/** The names that stand anywhere in a record. */
function namesWithin(value: unknown): string[] {
  if (typeof value !== 'object' || value === null) return [];
  return Object.entries(value).flatMap(([field, inner]) => {
    if (field === 'template_json') return [];
    return typeof inner === 'string' && nameFields.includes(field) ? [inner] : namesWithin(inner);
  });
}

function listedNames(section: SummarySection): string[] {
  if (section.kind === 'meeting_overview') return section.participants.map(({ name }) => name);
  return section.kind === 'speakers' ? section.speakers.map(({ name }) => name) : [];
}

const writtenNames = new WeakMap<SummaryDocument, string[]>();

/** Everybody whom a summary names, each once, as it writes them. Whoever asks, a long one is searched only once. */
function namesIn(document: SummaryDocument): string[] {
  const known = writtenNames.get(document);
  if (known) return known;
  const { sections } = document;
  const names = sections.flatMap((section) => [...listedNames(section), ...namesWithin(section)]);
  const once = [...new Set(names)];
  writtenNames.set(document, once);
  return once;
}

/** Everybody whom a summary names, as the user reads them. */
export function summarySpeakerNames(document: SummaryDocument): string[] {
  return [...new Set(namesIn(document).map(speakerLabel).filter(Boolean))];
}
