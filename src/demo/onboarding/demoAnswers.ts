import { type OnboardingScreen, onboardingScreens } from '#features/onboarding/screens.ts';
import type { InterestTopic } from '#models/people/interestTopic.ts';

export interface DemoAnswers {
  name: string;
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

/** Whether the required answers of a screen are given. Screens without an entry have no required answers. */
const conditions: Partial<Record<OnboardingScreen, (answers: DemoAnswers) => boolean>> = {
  welcome: ({ name }) => name.trim() !== '',
  work: ({ work }) => work.occupation.trim() !== '' && work.industry.trim() !== '',
  interests: ({ topics }) => topics.length > 0,
};

export const isAnswered = (screen: number, answers: DemoAnswers): boolean =>
  conditions[onboardingScreens[screen]!]?.(answers) ?? true;

/** Returns how many screens the visitor can open. A screen without its required answer blocks all screens after it. */
export function reachableScreens(furthest: number, answers: DemoAnswers): number {
  const passed = Array.from({ length: furthest }, (_, screen) => screen);
  const open = passed.find((screen) => !isAnswered(screen, answers));
  return (open ?? furthest) + 1;
}
