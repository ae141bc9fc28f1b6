import { clamp } from '#base/clamp.ts';
import type { Personality } from '#features/profile/persona/persona.ts';
import type { DemoSignup } from '../../onboarding/signupStore.ts';
import { personaName, type PersonaType, personaTypes } from '../personaTypes.ts';
import { goalsOf, startSentence } from './goals.ts';
import { answerScale, coldStartQuestions, leanOf, poleOf } from './questions.ts';

/** A persona, together with the answers and goals that led to it. */
export interface ColdStartPersona {
  rulesVersion: string;
  generatedAt: string;
  answers: number[];
  goalIds: string[];
  customGoal?: string;
  profile: DemoSignup;
  type: PersonaType;
  code: string;
  name: string;
  sentence: string;
  tags: string[];
  startSentence: string;
  goalLabels: string[];
  /** The first steps towards the goals. */
  todos: string[];
}

export interface ColdStartInput {
  answers: readonly (number | undefined)[];
  goalIds: readonly string[];
  customGoal?: string;
  profile?: DemoSignup;
}

const emptyProfile: DemoSignup = { nickname: '', job: null, focus: [], hobbies: [] };

/** Rounds an answer and limits it to the scale. A missing answer counts as the middle of the scale. */
const normalized = (answer: number = answerScale.default_value): number =>
  clamp(Math.round(answer), answerScale.min_value, answerScale.max_value);

/** Returns the hashtags of the four answers that are farthest from the middle of the scale. */
const strongestTags = (answers: readonly number[]): string[] =>
  coldStartQuestions
    .map((question, at) => ({ question, answer: answers[at]! }))
    .toSorted((one, other) => leanOf(other.answer) - leanOf(one.answer))
    .slice(0, 4)
    .map(({ question, answer }) => poleOf(question, answer).hashtag);

export function buildColdStartPersona(
  { answers: given, goalIds, customGoal: typed = '', profile = emptyProfile }: ColdStartInput,
  now = new Date(),
): ColdStartPersona {
  const customGoal = typed.trim();
  if (goalIds.length === 0 && !customGoal) throw new Error('cold start needs at least one goal');
  const answers = coldStartQuestions.map((_, at) => normalized(given[at]));
  const code = coldStartQuestions.map((each, at) => poleOf(each, answers[at]!).code).join('');
  const type = personaTypes.find((each) => each.code === code);
  if (!type) throw new Error(`unknown persona type ${code}`);
  const goals = goalsOf(goalIds);
  return {
    rulesVersion: 'cold-start-v3',
    generatedAt: now.toISOString(),
    answers,
    goalIds: goals.map(({ id }) => id),
    ...(customGoal && { customGoal }),
    profile: {
      ...profile,
      nickname: profile.nickname.trim(),
      focus: [...profile.focus],
      hobbies: [...profile.hobbies],
    },
    type,
    code,
    name: personaName(type),
    sentence: `${type.noun.sentence}，${type.adjective.sentence}。`,
    tags: strongestTags(answers),
    startSentence: startSentence(goalIds, customGoal),
    goalLabels: [...goals.map(({ label }) => label), ...(customGoal ? [customGoal] : [])],
    todos: [
      ...goals.map(({ todo }) => todo),
      ...(customGoal ? [`为“${customGoal}”定下第一步`] : []),
    ],
  };
}

/** Returns a sample persona of the given type. */
export function presetPersonaFor({ code }: PersonaType): ColdStartPersona {
  const leans = [2, 2, 2, 1, 2];
  const answers = coldStartQuestions.map(({ left }, at) => {
    const side = left.code === code[at] ? -1 : 1;
    return answerScale.default_value + side * leans[at]!;
  });
  return buildColdStartPersona(
    { answers, goalIds: ['work', 'learning'] },
    new Date('2026-09-01T09:00:00+08:00'),
  );
}

/** Converts a persona for the components of the profile page, which add the hash signs of the tags themselves. */
export const personalityOf = ({ code, name, sentence, tags }: ColdStartPersona): Personality => ({
  code,
  title: name,
  sentence,
  tags: tags.map((tag) => tag.slice(1)),
  image_key: '',
});
