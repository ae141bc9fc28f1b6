import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { SummaryDocument, SummarySection } from '../model/records.ts';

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

/** Everybody whom a summary names, each once. */
export function summarySpeakerNames({ sections }: SummaryDocument): string[] {
  const names = sections.flatMap((section) => [...listedNames(section), ...namesWithin(section)]);
  return [...new Set(names.map(speakerLabel).filter(Boolean))];
}
