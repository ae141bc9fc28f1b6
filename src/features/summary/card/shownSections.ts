import type { SummarySection } from '#models/summary/records.ts';

const isAction = ({ kind }: SummarySection): boolean => kind === 'decisions' || kind === 'todo';

/** Removes knowledge graphs, which a summary card doesn't show. */
export const withoutKnowledgeGraph = (sections: readonly SummarySection[]): SummarySection[] =>
  sections.filter(({ kind }) => kind !== 'knowledge_graph');

/** Moves decisions and tasks to the beginning. */
export const actionSectionsFirst = (sections: readonly SummarySection[]): SummarySection[] => [
  ...sections.filter(isAction),
  ...sections.filter((section) => !isAction(section)),
];
