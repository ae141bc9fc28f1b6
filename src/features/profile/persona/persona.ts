import type {
  ProfileOnboardingScale,
  ProfileOnboardingScaleQuestion,
  ProfilePersonality,
} from '#schema/vorlane/profile/v1/personality_pb.ts';

/** The persona that results from the user's answers. */
export interface Personality {
  code: string;
  title: string;
  sentence: string;
  tags: string[];
  image_key: string;
}

/** A question that the user answers on a scale between two opposites. */
export interface ScaleQuestion {
  index: number;
  prompt: string;
  left_label: string;
  right_label: string;
}

export interface AnswerScale {
  min_value: number;
  max_value: number;
  default_value: number;
}

export const mapPersonality = (personality: ProfilePersonality): Personality => ({
  code: personality.code,
  title: personality.title,
  sentence: personality.sentence,
  tags: personality.tags,
  image_key: personality.imageKey,
});

export const mapScaleQuestion = (question: ProfileOnboardingScaleQuestion): ScaleQuestion => ({
  index: question.index,
  prompt: question.prompt,
  left_label: question.leftLabel,
  right_label: question.rightLabel,
});

export const mapAnswerScale = (scale: ProfileOnboardingScale): AnswerScale => ({
  min_value: scale.minValue,
  max_value: scale.maxValue,
  default_value: scale.defaultValue,
});

/** Whether the question has all its texts. */
export const isCompleteQuestion = (question: ScaleQuestion): boolean =>
  Boolean(question.prompt && question.left_label && question.right_label);
