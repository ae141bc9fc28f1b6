/*
 * Checks how chosen topics turn into sample axes, and in which order the keywords of a new persona
 * are merged.
 */
import { expect, test } from 'vitest';
import { sampleSignup } from '../../onboarding/signupStore.ts';
import { buildColdStartPersona } from '../coldStart/persona.ts';
import { coldKeywords, previewAttentionAxes } from './attentionPreview.ts';

test('returns one axis for each chosen topic, with preset keywords or else with the name of the topic', () => {
  // The two spellings differ only in their outer spaces, so they merge only if trimming happens
  // before duplicates are removed. The blank entry must disappear.
  const axes = previewAttentionAxes([' 观鸟', '职场与效率', '观鸟 ', '']);
  expect(axes.map(({ name, terms }) => [name, terms.length])).toEqual([
    ['观鸟', 1],
    ['职场与效率', 7],
  ]);
  expect(axes[0]!.terms[0]!.term).toBe('观鸟');
});

test('the keywords of a new persona contain its own goal, topics, goals and hobbies, without duplicates', () => {
  const goalIds = ['health', 'learning'];
  const input = { answers: [], goalIds, customGoal: '阅读', profile: sampleSignup };
  // The custom goal comes first, then the focus topics, the goal keywords and the hobbies. The
  // words for learning precede those for health although the input lists health first, so the
  // order of the goals comes from the persona and not from the input.
  expect(coldKeywords(buildColdStartPersona(input))).toEqual(
    '阅读 职场与效率 科技与前沿 学习与研究 读书 课程 笔记 运动 体检 睡眠 播客 旅行'.split(' '),
  );
});
