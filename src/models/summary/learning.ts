import {
  PracticeDifficulty,
  type PracticeItem,
  PracticeItemType,
} from '#schema/agent/summary/v1/section_learning_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { PracticeAnswer } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';
import { ifAny, spokenRecord } from './spokenTexts.ts';

function mapAnswer({ answer }: PracticeItem, { says }: SectionReader): PracticeAnswer {
  if (answer.case === 'choiceAnswer')
    return { kind: 'choice', correct_ids: answer.value.correctOptionIds };
  if (answer.case === 'textAnswer')
    return { kind: 'text', ...spokenRecord({ text: says(answer.value, 'answer') }) };
  return { kind: 'none' };
}

/** Reads the sections with learning material. */
export const learningSections: SectionReaders<
  'knowledgePointsTemplate' | 'examplesTemplate' | 'practiceTemplate'
> = {
  knowledgePointsTemplate: ({ knowledgePoints }, { says, evidence, idOf, needsReview }) => ({
    kind: 'knowledge_points',
    points: knowledgePoints.map((point, index) => ({
      ...spokenRecord({
        title: says(point, 'title'),
        definition: says(point, 'definition'),
        explanation: ifAny(says(point, 'explanation')),
      }),
      id: idOf(point.knowledgePointId, 'point', index),
      sources: point.sources.map(evidence),
      needs_review: point.needsReview || needsReview,
    })),
  }),

  examplesTemplate: ({ examples }, { says, saysEach, evidence, idOf, needsReview }) => ({
    kind: 'examples',
    examples: examples.map((example, index) => ({
      ...spokenRecord({
        title: says(example, 'title'),
        context: says(example, 'context'),
        steps: saysEach(example.explanationSteps, example.annotatedExplanationSteps),
        takeaway: ifAny(says(example, 'takeaway')),
      }),
      id: idOf(example.exampleId, 'example', index),
      sources: example.sources.map(evidence),
      needs_review: example.needsReview || needsReview,
    })),
  }),

  practiceTemplate: ({ items }, reader) => ({
    kind: 'practice',
    items: items.map((item, index) => ({
      ...spokenRecord({
        question: reader.says(item, 'question'),
        explanation: ifAny(reader.says(item, 'explanation')),
      }),
      id: reader.idOf(item.practiceItemId, 'item', index),
      type: enumWord(PracticeItemType, item.type) ?? 'short_answer',
      difficulty: enumWord(PracticeDifficulty, item.difficulty),
      options: item.options.map((option) => ({
        ...spokenRecord({ content: reader.says(option, 'content') }),
        id: option.optionId,
      })),
      answer: mapAnswer(item, reader),
      sources: item.sources.map(reader.evidence),
      needs_review: item.needsReview || reader.needsReview,
    })),
  }),
};
