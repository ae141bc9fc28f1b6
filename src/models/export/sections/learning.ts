import { formatList } from '#i18n/formatList.ts';
import { t } from '#i18n/texts.ts';
import type { PracticeQuestion } from '#models/summary/records.ts';
import { statement } from '#ui/markdown/statement.ts';
import type { SectionWriters } from './sectionWriter.ts';
import { boldParagraphs, continued, joinParts } from './wording.ts';

const choice = (content: string, index: number) => `${String.fromCharCode(65 + index)}. ${content}`;

function answerText({ answer, options }: PracticeQuestion): string {
  if (answer.kind === 'text') return answer.text;
  if (answer.kind === 'none') return '';
  return formatList(
    options.flatMap(({ id, content }, index) =>
      answer.correct_ids.includes(id) ? choice(content, index) : [],
    ),
  );
}

/** Writes the sections with learning material. */
export const learningWriters: SectionWriters<'knowledge_points' | 'examples' | 'practice'> = {
  knowledge_points: ({ points }) =>
    points.flatMap(({ title, definition, explanation }) => [
      `### ${title}`,
      '',
      statement(definition),
      '',
      ...(explanation ? [statement(explanation), ''] : []),
    ]),

  examples: ({ examples }) =>
    examples.flatMap(({ title, context, steps, takeaway }, index) => {
      const prefix = `${index + 1}. `;
      const indent = ' '.repeat(prefix.length);
      // Indent the takeaway as a part of the last step.
      const depth = prefix.length + (steps.length > 0 ? `${steps.length}. `.length : 0);
      return [
        `${prefix}**${title}**`,
        '',
        ...(context ? [`${indent}- ${continued(context, prefix.length + 2)}`, ''] : []),
        ...steps.map((step, index) => {
          const number = `${index + 1}. `;
          return `${indent}${number}${continued(step, prefix.length + number.length)}`;
        }),
        ...(takeaway ? [`${' '.repeat(depth)}- **${continued(takeaway, depth + 2)}**`] : []),
        '',
      ];
    }),

  practice: ({ items }) =>
    items.flatMap((item) => {
      const { type, difficulty, question, options, explanation } = item;
      const answer = answerText(item);
      return [
        `- ${joinParts(
          t(`labels.practiceType.${type}`),
          difficulty && t(`labels.practiceDifficulty.${difficulty}`),
        )}`,
        '',
        `  ${continued(boldParagraphs(question), 2)}`,
        '',
        ...options.flatMap(({ content }, index) => [
          `  \u2003${choice(continued(content, '  \u2003'), index)}`,
          '',
        ]),
        ...(answer
          ? [`  ${t('summary.answerText', { text: continued(boldParagraphs(answer), 2) })}  `]
          : []),
        ...(explanation
          ? [`  ${t('summary.explanationText', { text: continued(explanation, 2) })}`]
          : []),
        '',
      ];
    }),
};
