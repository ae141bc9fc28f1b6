import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

const nameFields = ['speaker', 'assignee', 'owner'];

/** Returns all names of people in a record and in the records within it. */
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

/**
 * Returns the names of all people in a summary as they are stored, without duplicates. Caches the result, because
 * searching a long summary takes time.
 */
function namesIn(document: SummaryDocument): string[] {
  const cachedNames = writtenNames.get(document);
  if (cachedNames) return cachedNames;
  const { sections } = document;
  const names = sections.flatMap((section) => [...listedNames(section), ...namesWithin(section)]);
  const once = [...new Set(names)];
  writtenNames.set(document, once);
  return once;
}

/** Returns the names of all people in a summary as the user sees them. */
export function summarySpeakerNames(document: SummaryDocument): string[] {
  return [...new Set(namesIn(document).map(speakerLabel).filter(Boolean))];
}
