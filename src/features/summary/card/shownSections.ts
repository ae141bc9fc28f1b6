import type { SummarySection } from '#models/summary/records.ts';

const isAction = ({ kind }: SummarySection): boolean => kind === 'decisions' || kind === 'todo';

/** Knowledge graphs have a page of their own. */
export const withoutKnowledgeGraph = (sections: readonly SummarySection[]): SummarySection[] =>
  sections.filter(({ kind }) => kind !== 'knowledge_graph');

/** With what was decided, and what is to be done, at the beginning. */
export const actionSectionsFirst = (sections: readonly SummarySection[]): SummarySection[] => [
  ...sections.filter(isAction),
  ...sections.filter((section) => !isAction(section)),
];
