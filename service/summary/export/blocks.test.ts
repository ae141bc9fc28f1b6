/*
 * Checks how sections become blocks, and how two writers turn blocks into Markdown and into a
 * picture.
 */
import { expect, test } from 'vitest';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { type Block, sectionsInBlocks } from './blocks.ts';
import { inMarkdown } from './markdown.ts';
import { inPicture } from './picture.ts';

// The first summary holds the same content twice, as Markdown and as sections, and must yield it
// once. The second has only Markdown: the list mark goes, but the asterisks within the line stay.
test.each([
  [
    { fullContent: '## One\n\n- a', sections: [{ title: 'One', items: [{ text: 'a' }] }] },
    ['One', 'a'],
  ],
  [{ fullContent: '## One\n\nfirst\n- **second**' }, ['One', 'first', '**second**']],
])('a summary is exported once, and without the marks before its lines', (content, texts) => {
  const section = fromJson(SummarizeTemplateSchema, {
    title: 'Notes',
    fullContentTemplate: content,
  });
  expect(sectionsInBlocks([section]).map(({ text }) => text)).toEqual(['Notes', ...texts]);
});

test('what is said of a task reads as sentences, with its owner behind them', () => {
  const tasks = [{ title: 'Ring', content: 'All six.', assigneeDisplayName: 'Chloe' }];
  const section = fromJson(SummarizeTemplateSchema, { title: 'To do', todoTemplate: { tasks } });
  // Block 0 is the title of the section.
  expect(sectionsInBlocks([section])[1]!.text).toBe('Ring: All six. (Chloe)');
});

test('what somebody wrote neither runs in an exported file nor breaks it', () => {
  const blocks: Block[] = [
    { kind: 'line', text: 'a<script>b()</script>\u0007<br>c 5 < 6 \ud83d', depth: 0 },
  ];
  // Markdown needs only the script tags disarmed. The picture is XML, so each angle bracket is
  // escaped there, and the control character and the half emoji are dropped.
  expect(inMarkdown(blocks)).toContain('a&lt;script>b()&lt;/script>\u0007<br>c 5 < 6');
  expect(inPicture(blocks)).toContain('b()&lt;/script&gt;&lt;br&gt;c 5 &lt; 6 </text>');
});
