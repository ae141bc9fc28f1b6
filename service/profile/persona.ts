/*
 * Asks a user for five answers on a scale and then for goals, and turns the answers into a persona
 * with a code, a title, a sentence and tags. Each user has one record, and the parts it contains
 * decide the step, so no step is stored. answerPersona writes the record and raises its revision.
 * Onboarding accepts each step once; later the scale answers change through the assessment, which
 * demands the revision that the client has read. The record holds no translated texts: these are
 * chosen for each request by its language.
 */
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  ProfileOnboardingGoalGroup,
  ProfileOnboardingGoalPreset,
  ProfileOnboardingStateSchema,
  ProfileOnboardingStatus,
  ProfileOnboardingStep,
  SubmitProfileOnboardingAnswerRequestSchema,
} from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import {
  ProfilePersonalityAssessmentSchema,
  SubmitProfilePersonalityAssessmentRequestSchema,
  SubmitProfilePersonalityAssessmentResponseSchema,
} from '#schema/vorlane/profile/v1/personality_assessment_pb.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { addGoal } from './goals.ts';
import { animalOf, answerScale, bentOf, type Leaning, personaOf } from './personaCode.ts';
import { touchProfile } from './revision.ts';
import { textsFor } from './texts/profileTexts.ts';
import type { ProfileTexts } from './texts/texts.ts';

type Preset = WordOf<typeof ProfileOnboardingGoalPreset>;

/**
 * One record for each user. Without `values` the first step is open, without `goals` the second,
 * and with both the persona is complete.
 */
interface Answers {
  uid: number;
  /** The user's answers on the scale, one for each question. */
  values?: number[];
  /**
   * The presets are stored as words and not as labels, so that they can be shown in another
   * language later.
   */
  goals?: { presets: Preset[]; custom: string };
  /**
   * Starts at 1 and grows by one with each stored answer, so it is 2 once both steps are done.
   */
  revision: number;
  updatedAt: string;
}

/**
 * Clients send this back with new answers. After a change of the value, answers to the former
 * questionnaire are refused.
 */
const questionnaireVersion = '1';
/**
 * The order here is the order in which the options are offered, and a preset that is in no group
 * is not offered.
 */
const groups: Record<WordOf<typeof ProfileOnboardingGoalGroup>, Preset[]> = {
  growth: ['learning', 'creation', 'exploration'],
  action: ['work', 'habit', 'finance'],
  wellbeing: ['health', 'emotion', 'relationship'],
};

const answersOf = (state: State) => state.table<Answers>('persona_answers');

/** Stores the user's new answers, and keeps earlier answers to other questions. */
export function answerPersona(
  state: State,
  uid: number,
  answers: Pick<Answers, 'values' | 'goals'>,
): void {
  const earlier = answersOf(state).get(uid);
  const revision = (earlier?.revision ?? 0) + 1;
  const updatedAt = new Date().toISOString();
  // The new answers go over the earlier ones, so storing `goals` keeps `values` and the reverse. A
  // caller must leave out a part it does not change, since an explicit undefined would erase it.
  // The last three fields win over those of the earlier record.
  answersOf(state).put(uid, { ...earlier, ...answers, uid, revision, updatedAt });
  touchProfile(state, uid);
}

/**
 * Lets through the letters of three questions, the same three that choose the animal. N, S, A and
 * M have no clause; they shape the title through the bent.
 */
const isClause = (leaning: Leaning): leaning is keyof ProfileTexts['persona']['clauses'] =>
  'EITFJP'.includes(leaning);

/**
 * For the answers 2, 6, 4, 5, 7 the letters are E, S, T, P and M, as the middle value 4 still
 * counts as left. E, T and P choose the pony, S and M the bent, and the code is ESTPM.
 */
function personalityOf(values: number[], { persona }: ProfileTexts) {
  const leanings = personaOf(values);
  const code = leanings.join('');
  // The first letter gets no tag, so there are four tags for five letters. The image key contains
  // the full code, so there are 32 possible keys.
  return {
    code,
    title: persona.title(persona.animals[animalOf(leanings)], persona.bents[bentOf(leanings)]),
    sentence: leanings
      .filter(isClause)
      .map((leaning) => persona.clauses[leaning])
      .join(''),
    tags: leanings.slice(1).map((leaning) => persona.tags[leaning as keyof typeof persona.tags]),
    imageKey: `cute-ink/${code}`,
  };
}

/**
 * The index shown counts from 1, but answers are matched by position from 0. The questions in each
 * language must therefore keep the order of the letter pairs in personaCode.ts.
 */
const questionsIn = ({ questions }: ProfileTexts) =>
  questions.map(({ prompt, poles: [leftLabel, rightLabel] }, at) => ({
    index: at + 1,
    prompt,
    leftLabel,
    rightLabel,
  }));

const goalOptionsIn = ({ goalOptions }: ProfileTexts) =>
  Object.entries(groups).flatMap(([group, presets]) =>
    presets.map((preset) => ({
      preset: enumValue(ProfileOnboardingGoalPreset, preset),
      label: goalOptions[preset],
      group: enumValue(ProfileOnboardingGoalGroup, group as keyof typeof groups),
    })),
  );

/** Returns a sentence with the goals that the user has chosen, followed by the goal that the user has written. */
function startingPointOf(
  { presets, custom }: NonNullable<Answers['goals']>,
  texts: ProfileTexts,
  accepted?: string,
) {
  // Labels start with a capital, if they have one, only when they stand alone; within the sentence
  // it is lowered. Destructuring splits by code points, so a first character outside the basic
  // plane stays whole, and an empty label stays empty.
  const names = presets.map((preset) => {
    const [first = '', ...others] = texts.goalOptions[preset];
    return first.toLowerCase() + others.join('');
  });
  // Joins the names as the language does, in English for instance "work and health". No presets
  // give an empty string, which leaves only the user's own goal in the sentence.
  const list = new Intl.ListFormat(languageFor(accepted)).format(names);
  return {
    sentence: [list && texts.startingPoint(list), custom].filter(Boolean).join(' '),
    presets: presets.map((preset) => enumValue(ProfileOnboardingGoalPreset, preset)),
    customGoal: custom,
  };
}

/**
 * The count has to be checked here, because personaOf takes the middle value for a missing answer
 * instead of failing. Both ends of the scale, 1 and 7, are allowed.
 */
function requireAnswers(values: number[]) {
  const { minValue, maxValue } = answerScale;
  const isComplete =
    values.length === 5 && values.every((value) => minValue <= value && value <= maxValue);
  if (isComplete) return values;
  throw new HttpError(400, 'INVALID_ARGUMENT', 'Five answers on the scale are needed');
}

/**
 * Handles requests for the questions about the user's personality, and for the persona that results from the answers.
 */
export const persona: Controller = ({ state }) => {
  function get({ uid, headers }: ApiRequest) {
    const texts = textsFor(headers['accept-language']);
    const answers = answersOf(state).get(uid);
    // Stays undefined for a user without a record, and spreading that adds nothing. The revision
    // becomes a bigint because the message expects one.
    const answersRecord = answers && {
      revision: BigInt(answers.revision),
      updatedAt: timestampOf(answers.updatedAt),
    };
    if (!answers?.values)
      return reply(ProfileOnboardingStateSchema, {
        status: ProfileOnboardingStatus.NOT_STARTED,
        step: ProfileOnboardingStep.TENDENCY,
        ...texts.tendency,
        questions: questionsIn(texts),
        scale: answerScale,
        totalSteps: 2,
      });
    // Reached only with `values` present, so the user is between the two steps.
    if (!answers.goals)
      return reply(ProfileOnboardingStateSchema, {
        ...answersRecord,
        status: ProfileOnboardingStatus.IN_PROGRESS,
        step: ProfileOnboardingStep.GOALS,
        ...texts.goals,
        goalOptions: goalOptionsIn(texts),
        currentStepIndex: 1,
        totalSteps: 2,
      });
    return reply(ProfileOnboardingStateSchema, {
      ...answersRecord,
      status: ProfileOnboardingStatus.COMPLETED,
      personality: personalityOf(answers.values, texts),
      startingPoint: startingPointOf(answers.goals, texts, headers['accept-language']),
      goalOptions: goalOptionsIn(texts),
      currentStepIndex: 2,
      totalSteps: 2,
    });
  }

  function answer(call: ApiRequest) {
    const { answer: givenAnswer } = read(SubmitProfileOnboardingAnswerRequestSchema, call);
    const { values, goals } = answersOf(state).get(call.uid) ?? {};
    // Yields 'tendency', then 'goals', and false once both are answered. As false equals no case,
    // a finished onboarding refuses further answers, and so does a request with no answer in it.
    const current = (!values && 'tendency') || (!goals && 'goals');
    if (givenAnswer.case !== current)
      throw new HttpError(409, 'PROFILE_ONBOARDING_STEP_CONFLICT', 'The step was answered before');
    if (givenAnswer.case === 'tendency')
      answerPersona(state, call.uid, { values: requireAnswers(givenAnswer.value.values) });
    else if (givenAnswer.case === 'goals') {
      // Preset values without a known word are dropped, so a request with nothing else fails the
      // check below.
      const presets = givenAnswer.value.presets.flatMap(
        (preset) => enumWord(ProfileOnboardingGoalPreset, preset) ?? [],
      );
      const custom = givenAnswer.value.customGoal.trim();
      if (presets.length === 0 && !custom)
        throw new HttpError(400, 'INVALID_ARGUMENT', 'At least one goal is needed');
      // Stored only after the check, so a refused answer leaves the step open.
      answerPersona(state, call.uid, { goals: { presets, custom } });
      const { goalOptions } = textsFor(call.headers['accept-language']);
      // Also puts each choice among the user's goals. These titles are fixed in the language of
      // this request, unlike the presets in the record. An empty custom goal is skipped.
      for (const title of [...presets.map((preset) => goalOptions[preset]), custom])
        if (title) addGoal(state, call.uid, { content: { title } });
    }
    // Reads the record again, so the reply already shows the next step or the finished persona.
    return get(call);
  }

  // Demands both steps, and throws otherwise. Submitting new answers relies on this, so it cannot
  // be used to skip the onboarding.
  function assessmentOf({ uid, headers }: ApiRequest) {
    const answers = answersOf(state).get(uid);
    if (!answers?.values || !answers.goals)
      throw new HttpError(
        409,
        'PROFILE_PERSONALITY_ASSESSMENT_NOT_READY',
        'There is no persona yet',
      );
    const texts = textsFor(headers['accept-language']);
    return {
      questions: questionsIn(texts),
      scale: answerScale,
      personality: personalityOf(answers.values, texts),
      revision: BigInt(answers.revision),
      updatedAt: timestampOf(answers.updatedAt),
      questionnaireVersion,
    };
  }

  function submit(call: ApiRequest) {
    const request = read(SubmitProfilePersonalityAssessmentRequestSchema, call);
    const { revision } = assessmentOf(call);
    // Both revisions are bigints; a plain number would never be strictly equal. If two clients
    // have read revision 2, the first to submit makes it 3 and the second is refused.
    const isCurrent =
      request.expectedRevision === revision &&
      request.expectedQuestionnaireVersion === questionnaireVersion;
    if (!isCurrent)
      throw new HttpError(
        409,
        'PROFILE_PERSONALITY_ASSESSMENT_CONFLICT',
        'The assessment has changed since you read it',
      );
    // Passes only `values`, so the goals stay. A request without answers turns into an empty list
    // and is refused for its length.
    answerPersona(state, call.uid, { values: requireAnswers(request.tendency?.values ?? []) });
    return reply(SubmitProfilePersonalityAssessmentResponseSchema, {
      assessment: assessmentOf(call),
      idempotency: {},
    });
  }

  return {
    calls: [
      ['GET', '/profile/onboarding', 'user', get],
      ['POST', '/profile/onboarding/answers', 'user', answer],
      [
        'GET',
        '/profile/personality-assessment',
        'user',
        (call) => reply(ProfilePersonalityAssessmentSchema, assessmentOf(call)),
      ],
      ['POST', '/profile/personality-assessment:submit', 'user', submit],
    ],
  };
};
