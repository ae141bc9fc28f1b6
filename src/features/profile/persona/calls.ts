/*
 * Describes the service calls for the onboarding questionnaire and for the personality assessment.
 * Each call names the schema of its reply and a reader that turns the message into the client's
 * own type. The submissions also build a request message, in which words become enum values and
 * the revision becomes a bigint.
 */
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  ProfileOnboardingGoalPreset,
  ProfileOnboardingStateSchema,
  ProfileOnboardingStep,
  SubmitProfileOnboardingAnswerRequestSchema,
} from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import {
  ProfilePersonalityAssessmentSchema,
  SubmitProfilePersonalityAssessmentRequestSchema,
  SubmitProfilePersonalityAssessmentResponseSchema,
} from '#schema/vorlane/profile/v1/personality_assessment_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import { mapPersonalityAssessment } from './personalityAssessment.ts';
import { type PersonalitySubmission, requireSubmission } from './personalitySubmission.ts';
import { type GoalPreset, mapProfileOnboarding } from './personaOnboarding.ts';

/**
 * `step` decides which other fields exist, and `answerOf` relies on it to choose the part of the
 * request.
 */
export type ProfileOnboardingAnswer =
  | { step: 'tendency'; values: readonly number[] }
  | { step: 'goals'; presets: readonly GoalPreset[]; custom_goal: string };

/**
 * Reading the state and submitting an answer share this: the service replies to both with the
 * onboarding state, so a caller can take the result of an answer as the new state.
 */
const asOnboarding = { reply: ProfileOnboardingStateSchema, read: mapProfileOnboarding };

export const getProfileOnboarding = () => apiCall('GET', '/profile/onboarding', asOnboarding);

/**
 * The pair of `case` and `value` is how the protobuf library writes a oneof. `as const` keeps the
 * case a literal type, and the spread turns the readonly values into an array of the message's
 * own.
 */
const answerOf = (answer: ProfileOnboardingAnswer) =>
  answer.step === 'tendency'
    ? { case: 'tendency' as const, value: { values: [...answer.values] } }
    : {
        case: 'goals' as const,
        value: {
          presets: answer.presets.map((preset) => enumValue(ProfileOnboardingGoalPreset, preset)),
          customGoal: answer.custom_goal,
        },
      };

/**
 * The step and the case of the answer both follow from `answer.step`, so they cannot contradict
 * each other.
 */
export const submitProfileOnboardingAnswer = (answer: ProfileOnboardingAnswer) =>
  apiCall('POST', '/profile/onboarding/answers', {
    ...asOnboarding,
    body: messageBody(SubmitProfileOnboardingAnswerRequestSchema, {
      clientStep: enumValue(ProfileOnboardingStep, answer.step),
      answer: answerOf(answer),
    }),
  });

export const getProfilePersonalityAssessment = () =>
  apiCall('GET', '/profile/personality-assessment', {
    reply: ProfilePersonalityAssessmentSchema,
    read: mapPersonalityAssessment,
  });

export async function submitProfilePersonalityAssessment(submission: PersonalitySubmission) {
  // Must come before the conversion below: `BigInt` throws its own error on text such as "abc" and
  // turns an empty text into 0. As the function is async, a refusal reaches the caller as a
  // rejected promise.
  requireSubmission(submission);
  return apiCall('POST', '/profile/personality-assessment:submit', {
    body: messageBody(SubmitProfilePersonalityAssessmentRequestSchema, {
      tendency: { values: [...submission.values] },
      expectedRevision: BigInt(submission.expected_revision),
      expectedQuestionnaireVersion: submission.expected_questionnaire_version,
      idempotency: { key: submission.idempotency_key },
    }),
    reply: SubmitProfilePersonalityAssessmentResponseSchema,
    read: ({ assessment, idempotency }) => {
      // Nested messages are optional in protobuf, so a reply can be decoded and still lack either
      // part.
      if (!assessment || !idempotency) throw invalidReply('assessment receipt required');
      return {
        assessment: mapPersonalityAssessment(assessment),
        replayed: idempotency.replayed,
      };
    },
  });
}
