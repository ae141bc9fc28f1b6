/*
 * Turns the service's assessment into the client's form, or throws at the first part that is
 * incomplete. Questions, scale, persona and version data are checked in turn, so whoever holds the
 * result can use its fields without testing them again.
 */
import type { ProfilePersonalityAssessment } from '#schema/vorlane/profile/v1/personality_assessment_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';
import {
  type AnswerScale,
  isCompleteQuestion,
  mapAnswerScale,
  mapPersonality,
  mapScaleQuestion,
  type Personality,
  type ScaleQuestion,
} from './persona.ts';

/** The questionnaire that the user can repeat, and the persona that results from the last answers. */
export interface PersonalityAssessment {
  questions: ScaleQuestion[];
  scale: AnswerScale;
  personality: Personality;
  /** A decimal number as text. It increases with every change. */
  revision: string;
  updated_at: string;
  questionnaire_version: string;
}

/**
 * The bounds lie within 1 to 7, the range that `requireSubmission` accepts for an answer. So 1 to
 * 7 with default 4 passes, while 4 to 4 fails, because the two ends must differ.
 */
const isCompleteScale = ({ min_value, max_value, default_value }: AnswerScale): boolean =>
  1 <= min_value &&
  min_value < max_value &&
  max_value <= 7 &&
  min_value <= default_value &&
  default_value <= max_value;

/**
 * `texts` takes every field but the tags, so a text field added to `Personality` is required here
 * as well.
 */
const isCompletePersonality = ({ tags, ...texts }: Personality): boolean =>
  tags.length === 4 && [...tags, ...Object.values(texts)].every(Boolean);

export function mapPersonalityAssessment(
  assessment: ProfilePersonalityAssessment,
): PersonalityAssessment {
  // `map` has made a new array, so sorting it leaves the message as it was.
  const questions = assessment.questions
    .map(mapScaleQuestion)
    .sort((one, other) => one.index - other.index);
  // After sorting, the indexes must be exactly 1 to 5. With 1, 2, 2, 4, 5 the third question has
  // index 2 where 3 is due, so duplicates and gaps both fail.
  const isQuestionnaire =
    questions.length === 5 &&
    questions.every((question, at) => question.index === at + 1 && isCompleteQuestion(question));
  if (!isQuestionnaire) throw invalidReply('complete personality questionnaire required');

  const scale = assessment.scale && mapAnswerScale(assessment.scale);
  if (!scale || !isCompleteScale(scale)) throw invalidReply('personality scale required');

  const personality = assessment.personality && mapPersonality(assessment.personality);
  if (!personality || !isCompletePersonality(personality))
    throw invalidReply('saved personality required');

  const { revision, questionnaireVersion } = assessment;
  const updated_at = timestampToIso(assessment.updatedAt);
  // Zero and empty text are what protobuf gives for fields that were not sent, so they count as
  // missing. The limit of 128 is the one `requireSubmission` sets for the version when it is sent
  // back.
  if (revision <= 0n || !updated_at || !questionnaireVersion || questionnaireVersion.length > 128)
    throw invalidReply('personality version required');

  return {
    questions,
    scale,
    personality,
    revision: String(revision),
    updated_at,
    questionnaire_version: questionnaireVersion,
  };
}
