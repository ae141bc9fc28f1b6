/*
 * Checks the rules that turn answers and goals into a persona, without rendering anything. Tables
 * cover the type code, the tags and the start sentence, and the other tests cover the order of
 * goals, the error for missing goals and the full set of types.
 */
import { expect, test } from 'vitest';
import { personaTypeBeside, personaTypes } from '../personaTypes.ts';
import { generalSentence, goalGroups, noGoalHint, pairSentences, startSentence } from './goals.ts';
import { buildColdStartPersona, presetPersonaFor } from './persona.ts';

/**
 * The goal has no influence on code or tags, but building throws without one.
 */
const personaOf = (answers: readonly (number | undefined)[]) =>
  buildColdStartPersona({ answers, goalIds: ['work'] });

// In the first case all answers lean equally, and the stable sort keeps the tags of the first four
// questions. In the last case 3.5 rounds to 4 and gives E, 3.4 rounds to 3 and gives M, the
// missing answer takes the default, and -2 and 9 are limited to the ends of the scale.
test.each([
  {
    answers: [4, 4, 4, 4, 4],
    code: 'ENTJA',
    tags: ['#表达大师', '#灵感捕手', '#逻辑严密', '#秩序掌控者'],
  },
  {
    answers: [1, 7, 2, 6, 4],
    code: 'INFJA',
    tags: ['#深度思考', '#灵感捕手', '#共情力MAX', '#秩序掌控者'],
  },
  {
    answers: [3.5, undefined, -2, 9, 3.4],
    code: 'ENFJM',
    tags: ['#共情力MAX', '#秩序掌控者', '#三思而行', '#表达大师'],
  },
])('the answers $answers lead to the persona type $code', ({ answers, code, tags }) => {
  expect(personaOf(answers)).toMatchObject({ code, tags });
});

// Choosing health before learning still finds the key growth+wellbeing, because groups follow the
// order of `goalGroups`. Three groups form a key that has no pair sentence, so the general one is
// used.
test.each([
  { goals: [], sentence: noGoalHint },
  { goals: ['learning', 'creation'], sentence: goalGroups[0].sentence },
  { goals: ['health', 'learning'], sentence: pairSentences['growth+wellbeing'] },
  { goals: ['learning', 'work', 'health'], sentence: generalSentence },
  { goals: ['learning'], custom: ' 唱歌 ', sentence: generalSentence },
])(
  'the goals $goals and “$custom” lead to the sentence “$sentence”',
  ({ goals, custom, sentence }) => {
    expect(startSentence(goals, custom)).toBe(sentence);
  },
);

test("lists the goals in a fixed order, and the visitor's own goal last", () => {
  // `gone` matches no goal and is dropped; the other two are given in reverse of the expected
  // order.
  const goalIds = ['health', 'gone', 'learning'];
  const persona = buildColdStartPersona({ answers: [], goalIds, customGoal: ' 唱歌 ' });
  expect(persona.goalLabels).toEqual(['学习提升', '健康改善', '唱歌']);
  expect(persona.todos.at(-1)).toBe('为“唱歌”定下第一步');
  // The own goal is a single space, which is trimmed to nothing and so does not count.
  expect(() => buildColdStartPersona({ answers: [], goalIds: [], customGoal: ' ' })).toThrow(
    'cold start needs at least one goal',
  );
});

test('creates a persona of each of the 32 types, and steps from the last type to the first', () => {
  // A round trip: the preset derives answers from the type's code, and building derives the code
  // from those answers again.
  const codes = personaTypes.map((type) => presetPersonaFor(type).code);
  expect(codes).toEqual(personaTypes.map(({ code }) => code));
  // The comparison above would also pass with duplicate codes, so the set proves that they are
  // distinct.
  expect(new Set(codes).size).toBe(32);
  expect(personaTypeBeside(personaTypes.at(-1)!, 1).code).toBe('INTJM');
  expect(personaTypeBeside(personaTypes[0]!, -1).code).toBe('ESFPA');
});
