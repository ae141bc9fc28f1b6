import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';

/** Whether the section has a form. Knowledge graphs and unknown kinds have none. */
const isEditableSection = ({ kind, template_json }: SummarySection): boolean =>
  template_json !== undefined && kind !== 'unknown' && kind !== 'knowledge_graph';

export const editableSummarySections = (document?: SummaryDocument | null): SummarySection[] =>
  document?.sections.filter(isEditableSection) ?? [];

const editedInPlace = ['full_content', 'speakers', 'topics', 'decisions', 'todo', 'questions'];

/** Whether the texts of the section can be edited in place. */
export const isEditableInPlace = ({ kind }: SummarySection): boolean =>
  editedInPlace.includes(kind);
