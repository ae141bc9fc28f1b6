/*
 * Renders with `markdownWindowPlugin` but without the component that mounts blocks near the view,
 * so the markup contains every part of a split block.
 */
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import Markdown from 'react-markdown';
import { expect, test } from 'vitest';
import { markdownPlugins } from './markdownPlugins.ts';
import { markdownWindowPlugin } from './markdownWindowPlugin.ts';

const html = (markdown: string) => {
  const options = { remarkPlugins: markdownPlugins, rehypePlugins: [markdownWindowPlugin] };
  return renderToStaticMarkup(createElement(Markdown, options, markdown));
};

const lines = (count: number, line: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => line(index)).join('\n');

// 45 items exceed the limit of 40 and become parts of 20, 20 and 5, starting at 5, 5 + 20 and 5 +
// 40.
test('continues the numbers of a long list in its next part', () => {
  const list = html(lines(45, (index) => `${index + 5}. item`));
  expect(list.match(/<ol[^>]*>/g)).toEqual([5, 25, 45].map((start) => `<ol start="${start}">`));
  expect(list.match(/<li>/g)).toHaveLength(45);
});

test('repeats the header of a long table in each part', () => {
  const table = html(`| Plant |\n| --- |\n${lines(50, (index) => `| ${index} |`)}`);
  // The piece after the last `</table>` has no cells, hence the final `undefined`.
  const rows = table.split('</table>').map((part) => part.match(/<td>/g)?.length);
  expect(rows).toEqual([20, 20, 10, undefined]);
  expect(table.match(/<th>Plant/g)).toHaveLength(3);
});
