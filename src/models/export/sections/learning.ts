/*
 * Writes the study sections of a summary: definitions as headed paragraphs, worked examples as
 * numbered items, and practice questions as list items with options and answers. Nesting depends
 * on indentation, so the functions pass the width of the surrounding marker on to the lines below
 * it. A wrong width would move a text out of its item.
 */
import { formatList } from '#i18n/formatList.ts';
import { t } from '#i18n/texts.ts';
import type { ExampleItem, PracticeQuestion } from '#models/summary/records.ts';
import { statement } from '#ui/markdown/statement.ts';
import type { SectionWriters } from './sectionWriter.ts';
import { boldParagraphs, continued, joinParts } from './wording.ts';

/**
 * Index 0 gives "A", and index 2 gives "C".
 */
const choice = (content: string, index: number) => `${String.fromCharCode(65 + index)}. ${content}`;

function answerText({ answer, options }: PracticeQuestion): string {
  if (answer.kind === 'text') return answer.text;
  if (answer.kind === 'none') return '';
  // Goes through the options and not through `correct_ids`, so the answers appear in the order of
  // the options, with the same letters as in the question. Ids without an option are ignored.
  return formatList(
    options.flatMap(({ id, content }, index) =>
      answer.correct_ids.includes(id) ? choice(content, index) : [],
    ),
  );
}

const spaces = (width: number): string => ' '.repeat(width);

/** Writes an item of a list that is indented by `indent`, with all its lines. */
const listItem = (marker: string, text: string, indent: number): string =>
  `${spaces(indent)}${marker}${continued(text, indent + marker.length)}`;

/**
 * The first example has the marker "1. " and thus an indent of 3. With two steps, the last marker
 * "2. " adds 3, so the takeaway is indented by 6 and its further lines by 8, past its own "- ".
 */
function exampleLines({ title, context, steps, takeaway }: ExampleItem, index: number): string[] {
  const number = `${index + 1}. `;
  // Measured instead of fixed, because the marker of the tenth example is one character wider.
  const indent = number.length;
  // The takeaway is a part of the last step.
  const takeawayIndent = indent + (steps.length > 0 ? `${steps.length}. `.length : 0);
  return [
    `${number}**${title}**`,
    '',
    ...(context ? [listItem('- ', context, indent), ''] : []),
    ...steps.map((step, place) => listItem(`${place + 1}. `, step, indent)),
    ...(takeaway
      ? [`${spaces(takeawayIndent)}- **${continued(takeaway, takeawayIndent + 2)}**`]
      : []),
    '',
  ];
}

/**
 * Everything after the first line is indented by two spaces, the width of "- ", and so stays in
 * the same list item.
 */
function questionLines(item: PracticeQuestion): string[] {
  const { type, difficulty, question, options, explanation } = item;
  const kind = t(`labels.practiceType.${type}`);
  const answer = answerText(item);
  const lines = [
    `- ${joinParts(kind, difficulty && t(`labels.practiceDifficulty.${difficulty}`))}`,
    '',
    `  ${continued(boldParagraphs(question), 2)}`,
    '',
  ];
  // The empty line after an option makes it a paragraph of its own. The wide space indents it
  // visibly, where Markdown would drop ordinary spaces.
  for (const [index, { content }] of options.entries())
    lines.push(`  \u2003${choice(continued(content, '  \u2003'), index)}`, '');
  // Two spaces at the end of a line begin a new line.
  if (answer)
    lines.push(`  ${t('summary.answerText', { text: continued(boldParagraphs(answer), 2) })}  `);
  if (explanation)
    lines.push(`  ${t('summary.explanationText', { text: continued(explanation, 2) })}`);
  return [...lines, ''];
}

export const learningWriters: SectionWriters<'knowledge_points' | 'examples' | 'practice'> = {
  knowledge_points: ({ points }) =>
    points.flatMap(({ title, definition, explanation }) => [
      `### ${title}`,
      '',
      statement(definition),
      '',
      ...(explanation ? [statement(explanation), ''] : []),
    ]),
  examples: ({ examples }) => examples.flatMap(exampleLines),
  practice: ({ items }) => items.flatMap(questionLines),
};
