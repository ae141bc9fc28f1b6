/*
 * Turns the note-like sections of a summary into Markdown lines; `summaryMarkdown.ts` adds the
 * headings and later collapses surplus blank lines. Each writer gets its section, and some also
 * use the `wording`, whose `person` and `callouts` adapt to the output mode. Text that may span
 * lines is indented with `continued` or prefixed line by line, because an unmarked line could fall
 * out of its list item or quote.
 */
import { t } from '#i18n/texts.ts';
import { withStatus } from '#models/summary/causalStatus.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { statement } from '#ui/markdown/statement.ts';
import type { SectionWriters } from './sectionWriter.ts';
import { continued, joinParts, titled } from './wording.ts';

/** Writes the sections about the content of a conversation. */
export const noteWriters: SectionWriters<
  'full_content' | 'topics' | 'chapters' | 'quotes' | 'speakers' | 'questions' | 'decisions'
> = {
  full_content: ({ content, groups }) =>
    groups.length === 0
      ? [content.trim()]
      : groups.flatMap(({ title, items }) => [
          ...(title ? [`### ${title}`, ''] : []),
          ...items.map((item) => {
            const text = continued(withStatus(item), 2);
            const name = item.assignee_hint;
            return `- ${name ? t('summary.assigned', { text, name }) : text}`;
          }),
          '',
        ]),

  topics: ({ topics }) =>
    topics.map(({ title, summary }) => `- ${titled(`**${title}**`, summary)}`),

  chapters: ({ chapters }) =>
    chapters.flatMap(({ title, summary, key_points }, index) => {
      const prefix = `${index + 1}. `;
      // The indent follows the width of the number: three spaces below "1. ", but four below "10.
      // ". With fewer, Markdown would end the list item. Key points add two more for their own "-
      // ".
      const indent = ' '.repeat(prefix.length);
      return [
        `${prefix}**${title}**`,
        '',
        ...(summary ? [indent + continued(summary, indent), ''] : []),
        ...key_points.map((point) => `${indent}- ${continued(point, prefix.length + 2)}`),
        '',
      ];
    }),

  quotes: ({ quotes }, { person }) =>
    quotes.flatMap(({ content, speaker, context }) => {
      const origin = joinParts(person(speaker), context);
      return [
        ...statement(content)
          .split('\n')
          .map((line) => `> ${line}`),
        '',
        ...(origin ? [`— ${origin}`, ''] : []),
      ];
    }),

  speakers: ({ speakers }, { person }) =>
    speakers.flatMap(({ name, summary, key_points }) => [
      `- **${person(name)}** ${continued(summary, 2)}`,
      '',
      ...key_points.map((point) => `  - ${continued(point, 4)}`),
      '',
    ]),

  questions: ({ questions }, { callouts }) =>
    callouts(
      'NOTE',
      questions.map(({ question, answer }) => {
        // Only a missing answer counts as open. An empty answer still ticks the box, but writes no
        // line below the question.
        const answered = answer === undefined ? t('summary.stillOpen') : answer;
        return [
          `- [${answer === undefined ? ' ' : 'x'}] **${question}**  `,
          ...(answered
            ? statement(answered)
                .split('\n')
                .map((line) => `  ${line}  `)
            : []),
        ];
      }),
    ),

  // A content that equals the title is left out, so title and content "Go" give one line.
  // `flatMap` drops the absent parts.
  decisions: ({ decisions }, { callouts }) =>
    callouts(
      'TIP',
      decisions.map(({ title, content, reason, owner }) => [
        `- **${title}**`,
        ...[
          content !== title && content,
          reason && t('summary.reason', { reason }),
          owner && `${t('summary.assignee')} ${speakerLabel(owner)}`,
        ].flatMap((text) => (text ? `  - ${continued(text, 4)}` : [])),
      ]),
    ),
};
