import type { DeclaredProfile } from '#features/account/session/user.ts';
import type { OnboardingAnswer } from '#features/account/session/userOnboarding.ts';
import type { OnboardingScreen } from './screens.ts';

/** The screens that ask for something. */
export type AskingScreen = Exclude<OnboardingScreen, 'voice' | 'summary' | 'complete'>;

interface ScreenAnswer {
  answer: OnboardingAnswer;
  /** What the answer changes in the profile, for a step that was answered before. */
  change: Partial<DeclaredProfile>;
}

/** What a screen tells the service. */
export function answerOf(screen: AskingScreen, values: DeclaredProfile): ScreenAnswer {
  switch (screen) {
    case 'welcome': {
      const change = { display_name: values.display_name.trim() };
      return { change, answer: { step: 'basic_profile', ...change } };
    }
    case 'work': {
      const change = { occupation: values.occupation.trim(), industry: values.industry.trim() };
      return { change, answer: { step: 'work_context', ...change } };
    }
    case 'interests': {
      const { interests, interest_topics } = values;
      const change = { interests, interest_topics };
      return { change, answer: { step: 'interests', interests, topics: interest_topics } };
    }
    case 'about': {
      const text = values.personal_context.trim();
      return { change: { personal_context: text }, answer: { step: 'personal_context', text } };
    }
  }
}
