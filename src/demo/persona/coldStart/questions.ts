import type { ScaleQuestion } from '#features/profile/persona/persona.ts';

export interface Pole {
  code: string;
  label: string;
  hashtag: string;
}

/** A question with two opposite answers. The visitor chooses a number from 1 (left) to 7 (right). */
export interface ColdStartQuestion {
  id: string;
  prompt: string;
  left: Pole;
  right: Pole;
}

export const answerScale = { min_value: 1, max_value: 7, default_value: 4 };

export const coldStartQuestions: readonly ColdStartQuestion[] = [
  {
    id: 'ie',
    prompt: '翻看时间轴，哪些时刻更让你重新有了力气？',
    left: { code: 'I', label: '一个人按自己的节奏', hashtag: '#深度思考' },
    right: { code: 'E', label: '和喜欢的人在一起', hashtag: '#表达大师' },
  },
  {
    id: 'sn',
    prompt: '刚发生了一件事，你会先记下什么？',
    left: { code: 'S', label: '具体发生了什么', hashtag: '#务实高效' },
    right: { code: 'N', label: '它牵出什么、会变成什么', hashtag: '#灵感捕手' },
  },
  {
    id: 'ft',
    prompt: '向过去的自己问起一个艰难的决定，你最先想弄懂什么？',
    left: { code: 'F', label: '当时的感受和在意的事', hashtag: '#共情力MAX' },
    right: { code: 'T', label: '当时的事实和理由', hashtag: '#逻辑严密' },
  },
  {
    id: 'pj',
    prompt: '在目标与待办里开始一件要长期坚持的事，你会怎么起步？',
    left: { code: 'P', label: '先有大方向，边走边调', hashtag: '#随性洒脱' },
    right: { code: 'J', label: '先定好步骤、顺序和日期', hashtag: '#秩序掌控者' },
  },
  {
    id: 'ma',
    prompt: '一条记录让你冒出一个拿不准的想法，接下来呢？',
    left: { code: 'M', label: '再收集一些，把方向想透', hashtag: '#三思而行' },
    right: { code: 'A', label: '先建个小待办，试了再说', hashtag: '#行动派' },
  },
];

/** Labels by the distance of an answer from the middle of the scale. */
export const leanLabels = ['居中', '稍微偏向', '比较偏向', '非常偏向'] as const;

const middle = answerScale.default_value;

/** Returns the distance of an answer from the middle of the scale. */
export const leanOf = (answer: number): number => Math.abs(answer - middle);

/** Returns the side that an answer is closer to. The middle counts as the right side. */
export const poleOf = ({ left, right }: ColdStartQuestion, answer: number): Pole =>
  answer < middle ? left : right;

/** The questions in the format that the components of the profile page expect. */
export const scaleQuestions: readonly ScaleQuestion[] = coldStartQuestions.map(
  ({ prompt, left, right }, at) => ({
    index: at + 1,
    prompt,
    left_label: left.label,
    right_label: right.label,
  }),
);
