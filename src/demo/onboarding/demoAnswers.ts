import type { InterestTopic } from '#records/people/interestTopic.ts';

/** What the visitor has entered on the screens. */
export interface DemoAnswers {
  name: string;
  avatar?: string;
  voice: 'idle' | 'recording' | 'recorded';
  work: { occupation: string; industry: string };
  topics: InterestTopic[];
  about: string;
}

export const noAnswers: DemoAnswers = {
  name: '',
  voice: 'idle',
  work: { occupation: '', industry: '' },
  topics: [],
  about: '',
};

/** By the place of the screen. Those that are missing here ask for nothing. */
const conditions: Partial<Record<number, (answers: DemoAnswers) => boolean>> = {
  0: ({ name }) => name.trim() !== '',
  3: ({ work }) => work.occupation.trim() !== '' && work.industry.trim() !== '',
  4: ({ topics }) => topics.length > 0,
};

export const isAnswered = (screen: number, answers: DemoAnswers): boolean =>
  conditions[screen]?.(answers) ?? true;

/** How many screens can be chosen: none beyond the first that lacks its answer. */
export function reachableScreens(furthest: number, answers: DemoAnswers): number {
  const passed = Array.from({ length: furthest }, (_, screen) => screen);
  const open = passed.find((screen) => !isAnswered(screen, answers));
  return (open ?? furthest) + 1;
}
