/*
 * Turns the service's onboarding state into the client's form and checks that it can be used.
 * Parts without which the questionnaire cannot go on make the whole reply fail, while goal presets
 * and options that cannot be read are just left out. The status is read first, because it decides
 * which other parts are required.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  ProfileOnboardingGoalGroup,
  ProfileOnboardingGoalPreset,
  type ProfileOnboardingState,
  ProfileOnboardingStatus,
  ProfileOnboardingStep,
  type ProfileStartingPoint,
} from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import { invalidReply, requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';
import {
  type AnswerScale,
  isCompleteQuestion,
  mapAnswerScale,
  mapPersonality,
  mapScaleQuestion,
  type Personality,
  type ScaleQuestion,
} from './persona.ts';

export type GoalPreset = WordOf<typeof ProfileOnboardingGoalPreset>;

/** The user's progress in the questionnaire that determines the first persona. */
export interface ProfileOnboarding {
  status: WordOf<typeof ProfileOnboardingStatus>;
  /** Undefined if all questions have been answered. */
  step?: WordOf<typeof ProfileOnboardingStep>;
  title: string;
  description: string;
  questions: ScaleQuestion[];
  scale?: AnswerScale;
  goal_options: {
    preset: GoalPreset;
    label: string;
    group: WordOf<typeof ProfileOnboardingGoalGroup>;
  }[];
  /** The persona and the starting point are set when the questionnaire is completed. */
  personality?: Personality;
  starting_point?: { sentence: string; presets: GoalPreset[]; custom_goal: string };
  current_step_index: number;
  total_steps: number;
  /** A decimal number as text. It increases with every change. */
  revision?: string;
  updated_at?: string;
}

/**
 * A preset without a known word becomes an empty list, which `flatMap` removes: of three presets
 * with one unknown, two are left, in their order.
 */
const mapStartingPoint = (point: ProfileStartingPoint): ProfileOnboarding['starting_point'] => ({
  sentence: point.sentence,
  presets: point.presets.flatMap((preset) => enumWord(ProfileOnboardingGoalPreset, preset) ?? []),
  custom_goal: point.customGoal,
});

export function mapProfileOnboarding(state: ProfileOnboardingState): ProfileOnboarding {
  const { personality, startingPoint, scale } = state;
  const status = requirePart(
    enumWord(ProfileOnboardingStatus, state.status),
    'profile onboarding status',
  );
  const step = enumWord(ProfileOnboardingStep, state.step);
  // An unfinished questionnaire must name its step. A completed one may lack it, but must bring
  // both the persona and the starting point; one of the two is not enough.
  if (status !== 'completed') requirePart(step, 'profile onboarding step');
  else if (!personality || !startingPoint)
    throw invalidReply('completed profile onboarding missing personality/starting_point');
  const questions = state.questions.map(mapScaleQuestion);
  // The scale is required only where there is something to answer on it, so a state without
  // questions passes with no scale.
  if (questions.length > 0 && !scale)
    throw invalidReply('profile onboarding scale is required with questions');
  // One question with an empty prompt or label refuses the whole reply, since leaving it out would
  // shift the answers, which are sent as a plain list of values. An empty list passes.
  if (!questions.every(isCompleteQuestion))
    throw invalidReply('profile onboarding question missing prompt/labels');
  return {
    status,
    step,
    title: state.title,
    description: state.description,
    questions,
    scale: scale && mapAnswerScale(scale),
    goal_options: state.goalOptions.flatMap((option) => {
      // An option needs a known preset, a known group and a label, or it is left out without an
      // error. Of four options with one empty label, three remain.
      const preset = enumWord(ProfileOnboardingGoalPreset, option.preset);
      const group = enumWord(ProfileOnboardingGoalGroup, option.group);
      return preset && group && option.label ? { preset, label: option.label, group } : [];
    }),
    personality: personality && mapPersonality(personality),
    starting_point: startingPoint && mapStartingPoint(startingPoint),
    current_step_index: state.currentStepIndex,
    total_steps: state.totalSteps,
    revision: state.revision?.toString(),
    updated_at: timestampToIso(state.updatedAt),
  };
}
