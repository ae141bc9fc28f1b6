/*
 * Reads the sections for studying: knowledge points, worked examples and practice questions. Each
 * reader maps the entries of its template in order, resolves their texts and sources through the
 * SectionReader, and gives entries without an id one that is built from their index.
 */
import {
  PracticeDifficulty,
  type PracticeItem,
  PracticeItemType,
} from '#schema/agent/summary/v1/section_learning_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { ifAny, annotatedRecord } from './annotatedTexts.ts';
import type { PracticeAnswer } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';

/**
 * Goes by the answer that is present and not by the type of the item. An item without a type is
 * thus a 'short_answer', yet can have an answer of the kind 'choice'.
 */
function mapAnswer({ answer }: PracticeItem, { textOf }: SectionReader): PracticeAnswer {
  if (answer.case === 'choiceAnswer')
    return { kind: 'choice', correct_ids: answer.value.correctOptionIds };
  // Annotations of the text stay on the answer itself, apart from those of the question and the
  // explanation.
  if (answer.case === 'textAnswer')
    return { kind: 'text', ...annotatedRecord({ text: textOf(answer.value, 'answer') }) };
  // An item without an answer is kept, and this kind says so.
  return { kind: 'none' };
}

export const learningSections: SectionReaders<
  'knowledgePointsTemplate' | 'examplesTemplate' | 'practiceTemplate'
> = {
  // If the whole section needs a review, so does every point in it, whatever its own flag says.
  // The other two readers here do the same.
  knowledgePointsTemplate: ({ knowledgePoints }, { textOf, evidence, idOf, needsReview }) => ({
    kind: 'knowledge_points',
    points: knowledgePoints.map((point, index) => ({
      ...annotatedRecord({
        title: textOf(point, 'title'),
        definition: textOf(point, 'definition'),
        explanation: ifAny(textOf(point, 'explanation')),
      }),
      id: idOf(point.knowledgePointId, 'point', index),
      sources: point.sources.map(evidence),
      needs_review: point.needsReview || needsReview,
    })),
  }),

  // Steps are matched with their annotations by place, so both lists have to keep their order.
  examplesTemplate: ({ examples }, { textOf, textsOf, evidence, idOf, needsReview }) => ({
    kind: 'examples',
    examples: examples.map((example, index) => ({
      ...annotatedRecord({
        title: textOf(example, 'title'),
        context: textOf(example, 'context'),
        steps: textsOf(example.explanationSteps, example.annotatedExplanationSteps),
        takeaway: ifAny(textOf(example, 'takeaway')),
      }),
      id: idOf(example.exampleId, 'example', index),
      sources: example.sources.map(evidence),
      needs_review: example.needsReview || needsReview,
    })),
  }),

  // A missing type falls back to 'short_answer', but a missing difficulty stays undefined. Options
  // keep the ids that were sent, with no fallback, because `correct_ids` in the answer refers to
  // them.
  practiceTemplate: ({ items }, reader) => ({
    kind: 'practice',
    items: items.map((item, index) => ({
      ...annotatedRecord({
        question: reader.textOf(item, 'question'),
        explanation: ifAny(reader.textOf(item, 'explanation')),
      }),
      id: reader.idOf(item.practiceItemId, 'item', index),
      type: enumWord(PracticeItemType, item.type) ?? 'short_answer',
      difficulty: enumWord(PracticeDifficulty, item.difficulty),
      options: item.options.map((option) => ({
        ...annotatedRecord({ content: reader.textOf(option, 'content') }),
        id: option.optionId,
      })),
      answer: mapAnswer(item, reader),
      sources: item.sources.map(reader.evidence),
      needs_review: item.needsReview || reader.needsReview,
    })),
  }),
};
