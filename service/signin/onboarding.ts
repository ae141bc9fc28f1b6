/*
 * Leads a new user through a fixed series of profile questions. The only record of progress is the
 * account's count of finished steps, from which onboardingPlace derives the status and the current
 * step. An answer is accepted only for the current step; it is merged into the profile, the count
 * goes up by one, and the reply is the same view that a plain read returns.
 */
import { fromJson } from '#schema/runtime.ts';
import {
  UserOnboardingAnswerSubmissionSchema,
  UserOnboardingSchema,
  type UserOnboardingAnswerSubmission,
} from '#schema/vorlane/identity/v1/onboarding_pb.ts';
import {
  DeclaredProfileMessageSchema,
  UserOnboardingStatus,
  UserOnboardingStep,
  type DeclaredProfileMessage,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { accountsOf, changeAccount, changeProfile, type Account } from './accounts.ts';
import { topicOptions } from './topicOptions.ts';
import { workOptions } from './workOptions.ts';

/**
 * Accounts store a position in this list, so its order matters for users who are halfway. With two
 * steps done, INTERESTS is next; a step inserted at the front would ask them for WORK_CONTEXT
 * again. A step added at the end reopens completed onboardings.
 */
const steps = [
  UserOnboardingStep.BASIC_PROFILE,
  UserOnboardingStep.WORK_CONTEXT,
  UserOnboardingStep.INTERESTS,
  UserOnboardingStep.PERSONAL_CONTEXT,
];

/** Returns the status of an account's onboarding, and the current step. A completed onboarding has no step. */
export function onboardingPlace({ onboardingStepsDone }: Account) {
  const { NOT_STARTED, IN_PROGRESS, COMPLETED } = UserOnboardingStatus;
  // A count of 0 gives BASIC_PROFILE and NOT_STARTED, 3 gives PERSONAL_CONTEXT and IN_PROGRESS,
  // and 4 is past the end, which means COMPLETED.
  const step = steps[onboardingStepsDone];
  if (!step) return { status: COMPLETED };
  return { status: onboardingStepsDone > 0 ? IN_PROGRESS : NOT_STARTED, step };
}

/** Returns the part of the profile that an answer contains. */
function declaredIn({ answer }: UserOnboardingAnswerSubmission): Partial<DeclaredProfileMessage> {
  switch (answer.case) {
    case 'basicProfile':
      return { displayName: answer.value.displayName };
    case 'workContext':
      return { occupation: answer.value.occupation, industry: answer.value.industry };
    case 'interests':
      // The answer calls this field topics, but the profile calls it interestTopics.
      return { interests: answer.value.interests, interestTopics: answer.value.topics };
    case 'personalContext':
      return { personalContext: answer.value.text };
    default:
      // Thrown while the new profile is still being put together, so nothing has been stored.
      throw new HttpError(400, 'USER_ONBOARDING_ANSWER_REQUIRED', 'The answer is missing');
  }
}

/** Handles requests for the questions that a new user answers before the application opens. */
export const onboarding: Controller = ({ state }) => {
  function get({ uid, headers }: ApiRequest) {
    const account = accountsOf(state).get(uid)!;
    const language = languageFor(headers['accept-language']);
    // The step index is capped for completed onboardings: with four steps done it stays at 3, the
    // last valid index.
    return reply(UserOnboardingSchema, {
      ...onboardingPlace(account),
      draft: fromJson(DeclaredProfileMessageSchema, account.profile),
      currentStepIndex: Math.min(account.onboardingStepsDone, steps.length - 1),
      totalSteps: steps.length,
      interestOptions: topicOptions(language),
      workOptions: workOptions[language],
    });
  }

  function answer(call: ApiRequest) {
    const account = accountsOf(state).get(call.uid)!;
    const submission = read(UserOnboardingAnswerSubmissionSchema, call);
    // If the same answer arrives twice, the second one finds the account a step further and fails,
    // instead of counting for the next question.
    if (submission.clientStep !== onboardingPlace(account).step) {
      throw new HttpError(409, 'USER_ONBOARDING_STEP_CONFLICT', 'The step was answered before');
    }
    const draft = fromJson(DeclaredProfileMessageSchema, account.profile);
    // The answer comes last in the spread, so it replaces its own fields and keeps those of
    // earlier steps. The profile is stored before the count, so a failure here leaves the step
    // open.
    changeProfile(state, call.uid, { ...draft, ...declaredIn(submission) });
    changeAccount(state, call.uid, { onboardingStepsDone: account.onboardingStepsDone + 1 });
    // Reads the account again, and so returns the next step.
    return get(call);
  }

  return {
    calls: [
      ['GET', '/users/me/onboarding', 'user', get],
      ['POST', '/users/me/onboarding/answers', 'user', answer],
    ],
  };
};
