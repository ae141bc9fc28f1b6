/*
 * Translates the onboarding between the messages of the service and the records of the
 * application. `mapUserOnboardingState` turns a reply into a record, and `toOnboardingSubmission`
 * turns one answer into the message to send. The record and `OnboardingAnswer` use the same words
 * for the steps, so `step` in the record tells which answer comes next.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { InterestTopic } from '#models/people/interestTopic.ts';
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  OnboardingInputKind,
  type UserOnboarding,
  type UserOnboardingAnswerSubmissionSchema,
} from '#schema/vorlane/identity/v1/onboarding_pb.ts';
import {
  InterestTopic as InterestTopicEnum,
  UserOnboardingStatus,
  UserOnboardingStep,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import {
  type DeclaredProfile,
  emptyProfile,
  type OnboardingStatus,
  type OnboardingStep,
} from './user.ts';
import { toDeclaredProfile } from './userMessages.ts';

/** Progress of a new user in the onboarding, with the current question. */
export interface UserOnboardingRecord {
  status: OnboardingStatus;
  /** Undefined when all questions are answered. */
  step?: OnboardingStep;
  title: string;
  description: string;
  /** All answers so far. */
  draft: DeclaredProfile;
  /**
   * Can be shorter than the list in the reply, because options with an unknown topic are left out.
   */
  interest_options: { topic: InterestTopic; label: string }[];
  work_options?: { occupations: string[]; industries: string[] };
  input: {
    kind: WordOf<typeof OnboardingInputKind>;
    placeholder: string;
    hint: string;
    /**
     * Both limits are 0 if the reply has no `input`, so a maximum of 0 can also mean that none was
     * given.
     */
    min_selections: number;
    max_selections: number;
  };
  current_step_index: number;
  total_steps: number;
}

export type OnboardingAnswer =
  | { step: 'basic_profile'; display_name: string }
  | { step: 'work_context'; occupation: string; industry: string }
  | { step: 'interests'; interests: string[]; topics: InterestTopic[] }
  | { step: 'personal_context'; text: string };

/**
 * Fills gaps in the reply: the status falls back to 'not_started', the kind of input to 'text',
 * and the draft to an empty profile. `step` and `work_options` have no fallback and stay
 * undefined.
 */
export function mapUserOnboardingState(state: UserOnboarding): UserOnboardingRecord {
  const { draft, input, workOptions } = state;
  return {
    status: enumWord(UserOnboardingStatus, state.status) ?? 'not_started',
    step: enumWord(UserOnboardingStep, state.step),
    title: state.title,
    description: state.description,
    draft: draft ? toDeclaredProfile(draft) : emptyProfile(),
    interest_options: state.interestOptions.flatMap(({ topic, label }) => {
      // `answerMember` needs the word to send a topic back, so an option without one isn't
      // offered.
      const topicId = enumWord(InterestTopicEnum, topic);
      return topicId ? { topic: topicId, label } : [];
    }),
    work_options: workOptions && {
      occupations: workOptions.occupations,
      industries: workOptions.industries,
    },
    input: {
      kind: enumWord(OnboardingInputKind, input?.kind) ?? 'text',
      placeholder: input?.placeholder ?? '',
      hint: input?.hint ?? '',
      min_selections: input?.minSelections ?? 0,
      max_selections: input?.maxSelections ?? 0,
    },
    current_step_index: state.currentStepIndex,
    total_steps: state.totalSteps,
  };
}

type Submission = MessageInitShape<typeof UserOnboardingAnswerSubmissionSchema>;

/**
 * Builds a protobuf `oneof`: `case` names the one field that is set, and `value` is its message. A
 * step without a case here would give undefined, and the submission would carry no answer, so a
 * new kind of `OnboardingAnswer` needs its own case.
 */
function answerMember(answer: OnboardingAnswer): Submission['answer'] {
  switch (answer.step) {
    case 'basic_profile':
      return { case: 'basicProfile', value: { displayName: answer.display_name } };
    case 'work_context': {
      const { occupation, industry } = answer;
      return { case: 'workContext', value: { occupation, industry } };
    }
    case 'interests': {
      const topics = answer.topics.map((topic) => enumValue(InterestTopicEnum, topic));
      return { case: 'interests', value: { interests: answer.interests, topics } };
    }
    case 'personal_context':
      return { case: 'personalContext', value: { text: answer.text } };
  }
}

/**
 * Both fields come from the same `answer`, so the step that is sent can't disagree with the kind
 * of answer.
 */
export const toOnboardingSubmission = (answer: OnboardingAnswer): Submission => ({
  clientStep: enumValue(UserOnboardingStep, answer.step),
  answer: answerMember(answer),
});
