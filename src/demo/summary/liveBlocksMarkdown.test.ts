/*
 * Checks the Markdown made from live summary blocks, both for the full sample with a chosen
 * speaker name and for a single table.
 */
import { expect, test } from 'vitest';
import { liveBlocksMarkdown } from './liveBlocksMarkdown.ts';
import { liveSummaryFor } from './samples/liveSummary.ts';

test("uses the speaker's current name wherever the summary refers to the speaker", () => {
  const text = liveBlocksMarkdown(liveSummaryFor('陈默').blocks);
  expect(text).toContain('陈默确认周三上线，会后还要请林悦再核对一遍清单。');
  expect(text).toContain(
    '方案对比\n| 方案 | 优势 | 风险 |\n| --- | --- | --- |\n| 陈默的直接交付 | 速度快 | 验证不足 |\n',
  );
  // The blank line at the end belongs to the check: it separates the card grid from the next
  // block.
  expect(text).toContain(
    '### 各模块进展\n\n#### 实时转写\n\n- 陈默接好了新模型\n- 延迟低于一秒\n\n',
  );
  expect(text).toContain('### 发布计划\n- 周一：陈默带着各端联调\n');
  // Without the m flag, ^ matches only the start of the whole text, so the title has to come
  // first.
  expect(text).toMatch(/^## 林悦和陈默.+\n\n### 普通要点\n\n/);
});

test('escapes vertical bars in table cells', () => {
  const content = JSON.stringify({
    caption: '',
    headers: ['a', 'b'],
    rows: [
      ['1|2', ''],
      ['', ''],
    ],
  });
  // The empty second cell still gets its place, which leaves two spaces between the bars.
  const table = { block_id: 't', block_type: 'table' as const, markdown: '', segment_ids: [] };
  expect(liveBlocksMarkdown([{ ...table, content_format: 'json', content }])).toContain(
    '| 1\\|2 |  |',
  );
});
