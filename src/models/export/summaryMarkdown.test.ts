/*
 * Checks the Markdown of summaries from the outside: each test builds a moment with hand-made
 * sections and compares the text that `summaryMarkdown` returns. `about` wraps sections in a
 * document, and `written` cuts away everything above the section's own lines. Some tests parse the
 * result again with `paperMarkdown`, to see what a reader gets rather than which characters were
 * escaped. The table near the end covers the section kinds whose lines depend on the mode or on
 * missing values.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { SummarySection, SummarySectionKind } from '#models/summary/records.ts';
import { codeSpan } from './codeSpan.ts';
import { paperMarkdown, plainTextOf } from './paperMarkdown.ts';
import type { MarkdownMode } from './sections/wording.ts';
import { summaryMarkdown } from './summaryMarkdown.ts';

/** The members of a section that these tests need. */
type Contents = { kind: SummarySectionKind; title?: string } & Record<string, unknown>;

/**
 * The summary must stay on one line and differ from the section texts. `written` drops exactly six
 * lines: the title, this summary and the section heading, each followed by a blank line.
 */
const moment = { title: 'Monday', summary: 'In short' };
/**
 * Sections get an empty title unless they bring one, so their heading comes from their kind.
 * Without arguments, the document has a title but no sections.
 */
const about = (...sections: Contents[]) => ({
  moment,
  summary_document: {
    document_id: 'd',
    revision: 1,
    language: '',
    title: ' Plans ',
    sections: sections.map((section) => ({ title: '', ...section }) as unknown as SummarySection),
  },
});

/** Returns the lines below the heading of the only section. */
const written = (section: Contents, mode?: MarkdownMode) =>
  summaryMarkdown(about(section), mode).split('\n').slice(6, -1);

test('writes only the title and the short summary of a moment without a summary document', () => {
  expect(summaryMarkdown({ moment })).toBe('# Monday\n\nIn short\n');
});

test('uses the title of the summary for a moment that has no name yet', () => {
  // This title counts as no name, so the document's title takes over. The expected "# Plans" has
  // one space, which also shows that " Plans " is trimmed.
  const untitled = { ...about(), moment: { ...moment, title: 'Recording · 09:05' } };
  expect(summaryMarkdown(untitled)).toMatch('# Plans');
});

test('uses the title of a section as its heading, or else the name of its kind', () => {
  const sections: Contents[] = [
    { kind: 'full_content', title: 'full_content', content: ' In short: all. ', groups: [] },
    { kind: 'unknown', title: 'News', raw_case: 'x' },
  ];
  // The paragraph "In short" is missing here, because the main section already contains that text.
  // The last part keeps the line break that ends the whole text.
  expect(summaryMarkdown(about(...sections)).split('\n\n')).toEqual([
    '# Monday',
    `## ${t('summary.sectionTitle.full_content')}`,
    'In short: all.',
    '## News',
    `${t('summary.unknownTemplate', { raw: 'x' })}\n`,
  ]);
});

// Each text starts with characters that Markdown would read as a quote, a list marker or a
// heading, and would then remove from the visible text.
test.each([
  '> 50 seats',
  '- 5 °C outside',
  '+ 20 % more',
  '* without taxes',
  '# 4 is done',
  '24. May',
])('keeps the first character of a statement: %s', (text) => {
  const items = [{ text, kind: 'normal' }];
  // `text` is used ten times below: twice each in the chapter and the knowledge point, and once in
  // each of the other six sections.
  const sections: Contents[] = [
    { kind: 'full_content', content: '', groups: [{ title: 'Tea', items }] },
    { kind: 'todo', tasks: [{ title: 'Tea', content: text, status: 'pending' }] },
    { kind: 'chapters', chapters: [{ title: 'Tea', summary: text, key_points: [text] }] },
    { kind: 'timeline', events: [{ title: 'Tea', time: '', content: text }] },
    { kind: 'questions', questions: [{ question: 'Tea?', answer: text }] },
    { kind: 'quotes', quotes: [{ content: text }] },
    { kind: 'meeting_overview', objective: text, participants: [] },
    { kind: 'knowledge_points', points: [{ title: 'Tea', definition: text, explanation: text }] },
  ];
  const paper = paperMarkdown(summaryMarkdown(about(...sections), 'word'));
  // Ten occurrences split the plain text into eleven parts. A swallowed first character would
  // lower the number.
  expect(paper.map(plainTextOf).join('\n').split(text)).toHaveLength(11);
});

// The second text already carries an English label. It must be replaced by the translated one, not
// preceded by it.
test.each(['Dust', '[Hypothesis] Dust'])('says that a cause is a hypothesis: %s', (text) => {
  const items = [{ text, kind: 'normal', causal_status: 'hypothesis' }];
  const section: Contents = { kind: 'full_content', content: '', groups: [{ title: '', items }] };
  expect(summaryMarkdown(about(section))).toContain(
    `\n- [${t('summary.fishbone.hypothesis')}] Dust\n`,
  );
});

test('writes mentioned speakers as inline code, unless the text was edited', () => {
  // The mention covers the first three characters of `summary.text`, "X 1". With the name filled
  // in, the text becomes "Ann`s pays".
  const mentions = [{ startOffset: 0, length: 3, speakerId: 'a' }];
  const summary = { text: 'X 1 pays', mentions, names: { a: 'Ann`s' } };
  // The first topic equals the text with its name filled in, so its mention still applies. "Bob
  // pays" differs from it, which marks it as edited, and it stays plain.
  const topics = ['Ann`s pays', 'Bob pays'].map((text) => ({
    title: 'Tea',
    summary: text,
    speaker_text: { summary },
  }));
  const section: Contents = { kind: 'topics', topics };
  // The name contains a backtick, so its inline code needs two backticks as delimiters.
  expect(written(section)).toEqual(['- **Tea**：``Ann`s`` pays', '- **Tea**：Bob pays']);
  expect(written(section, 'word')[0]).toBe('- **Tea**：Ann`s pays');
});

test.each(['`', '`a', 'a`', ' a '])(
  'keeps spaces and backticks at the ends of the inline code %j',
  (text) => {
    // Markdown removes one space from each end of inline code. The added pair of spaces is what
    // gets removed, so the text's own spaces survive, and its backticks don't touch the
    // delimiters.
    expect(codeSpan(text)).toMatch(new RegExp(`^(\`+) ${text} \\1$`));
  },
);

const decisions = ['Go', 'Stay', 'Wait'].map((title) => ({ title, content: title }));
/**
 * The second edge points to a node that doesn't exist. The diagram leaves this edge out, while the
 * plain text shows the bare id "gone".
 */
const flowchart: Contents = {
  kind: 'flowchart',
  nodes: [
    { id: 'a', title: 'Say "go"', type: 'start' },
    { id: 'b', title: 'Go?', content: 'Ask', type: 'decision' },
  ],
  edges: [
    { from: 'a', to: 'b', label: 'then' },
    { from: 'b', to: 'gone' },
  ],
};
/**
 * In a diagram, "Green" becomes a node of its own before the children. In a list, it follows "Tea"
 * on the same line.
 */
const root = { title: 'Tea', content: 'Green', children: [{ title: 'Cup', children: [] }] };
/**
 * The second event has neither time nor content, so only its title may appear.
 */
const events = [
  { title: 'Tea', content: 'Hot\nGreen', time: 'noon', time_is_text: true },
  { title: 'Cake', content: '' },
];

// Each row holds the name of the case, the section, the mode and the expected lines. Blank lines
// at the end are absent from the expectations, because `tidy` trims them.
test.each<[string, Contents, MarkdownMode, string[]]>([
  [
    'decisions as separate callouts',
    { kind: 'decisions', decisions },
    'markdown',
    decisions.flatMap(({ title }, index) => [
      ...(index > 0 ? ['', '---', ''] : []),
      '> [!TIP]',
      '>',
      `> - **${title}**`,
    ]),
  ],
  [
    'decisions as plain lines',
    { kind: 'decisions', decisions },
    'plain',
    ['- **Go**', '', '- **Stay**', '', '- **Wait**'],
  ],
  [
    'a question with an empty answer, and a question without an answer',
    { kind: 'questions', questions: [{ question: 'Why?', answer: '' }, { question: 'How?' }] },
    'plain',
    ['- [x] **Why?**  ', '', '- [ ] **How?**  ', `  ${t('summary.stillOpen')}`],
  ],
  [
    'table cells with pipes and line breaks',
    { kind: 'table', columns: [{ id: 'name', title: 'A' }], rows: [{ cells: { name: 'x|y\nz' } }] },
    'markdown',
    ['| A |', '| --- |', '| x\\|y<br>z |'],
  ],
  [
    'a flowchart as a diagram',
    flowchart,
    'word',
    [
      '```mermaid',
      'flowchart TD',
      '  n0(["Say #34;go#34;"])',
      '  n1{"Go?<br/>Ask"}',
      '  n0 -->|"then"| n1',
      '```',
    ],
  ],
  [
    'a flowchart as plain text',
    flowchart,
    'plain',
    ['- Say "go"', '- Go?：Ask', '- Say "go" → then → Go?', '- Go? → gone'],
  ],
  [
    'a mind map as a diagram',
    { kind: 'mindmap', root },
    'markdown',
    [
      '```mermaid',
      'flowchart TB',
      '  n0["Tea"]',
      '  n1["Green"]',
      '  n0 --- n1',
      '  n2["Cup"]',
      '  n0 --- n2',
      '```',
    ],
  ],
  ['a mind map as a list', { kind: 'mindmap', root }, 'word', ['- Tea：Green', '  - Cup']],
  [
    'a timeline',
    { kind: 'timeline', events },
    'markdown',
    ['> **noon · Tea**  ', '> Hot  ', '> Green  ', '', '\u2003\u2003\u2003\u2003↓', '> **Cake**'],
  ],
  [
    'steps, with the takeaway below the last step',
    {
      kind: 'examples',
      examples: [{ title: 'Tea', context: '', steps: ['Boil', 'Pour\nWait'], takeaway: 'Easy' }],
    },
    'markdown',
    ['1. **Tea**', '', '   1. Boil', '   2. Pour', '      Wait', '      - **Easy**'],
  ],
  [
    'a risk without its unknown severity',
    {
      kind: 'risks_issues',
      items: [{ title: 'Rain', description: 'Wet', type: 'risk', severity: 'unknown', owner: '2' }],
    },
    'word',
    [
      '> [!WARNING]',
      '>',
      '> **Rain**',
      '> ',
      '> Wet',
      '> ',
      `> ${t('labels.riskType.risk')} · ${t('summary.assignee')} \`${t('recorder.speakerN', { id: 2 })}\``,
    ],
  ],
])('writes %s', (_, section, mode, lines) => {
  expect(written(section, mode)).toEqual(lines);
});
