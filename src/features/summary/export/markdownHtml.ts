/*
 * Turns the syntax tree of a Markdown text into HTML with inline styles. Blocks and the words
 * within them are converted by two functions that call themselves for nested content. Text is
 * escaped where it leaves the tree, so the functions above that level join finished HTML and must
 * not escape it again.
 */
import type { List, ListItem, Parents, PhrasingContent, RootContent, Table } from 'mdast';
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { isLoose, paperMarkdown, plainTextOf } from '#models/export/paperMarkdown.ts';
import { escapeHtml, headingStyles, tagged } from './clipboardText.ts';

// Mail programs and word processors ignore style sheets, so each element has inline styles.

const cellStyle = 'border:1px solid #d9d9d9;padding:6px 10px;text-align:left;vertical-align:top';

const inline = ({ children }: Parents): string =>
  (children as PhrasingContent[]).map(inlineHtml).join('');

function inlineHtml(word: PhrasingContent): string {
  switch (word.type) {
    case 'strong':
      return `<strong>${inline(word)}</strong>`;
    case 'emphasis':
      return `<em>${inline(word)}</em>`;
    case 'delete':
      return `<del>${inline(word)}</del>`;
    case 'inlineCode':
      return `<code>${escapeHtml(word.value)}</code>`;
    case 'break':
      return '<br>';
    case 'link': {
      // Quotation marks are replaced after the escaping, or the ampersand of `&quot;` would itself
      // be escaped. Without this step, one in the address would end the attribute.
      const address = escapeHtml(word.url).replaceAll('"', '&quot;');
      // If the address is not accepted as a link, its words remain as ordinary text.
      return isLinkAddress(word.url) ? `<a href="${address}">${inline(word)}</a>` : inline(word);
    }
    default:
      // Other kinds, such as images, are reduced to their plain text.
      return escapeHtml(plainTextOf(word));
  }
}

function itemHtml({ checked, children }: ListItem, loose: boolean): string {
  // Only task items have a boolean here, so ordinary items get no box.
  const box = typeof checked === 'boolean' ? (checked ? '[x] ' : '[ ] ') : '';
  // In a tight list a paragraph loses its own element: "Tea" becomes `<li>Tea</li>`, but
  // `<li><p>Tea</p></li>` in a loose one. Nested lists remain blocks in both.
  const blocks = children.map((block) =>
    block.type === 'paragraph' && !loose ? inline(block) : blockHtml(block),
  );
  return tagged('li', 'margin:5px 0;line-height:1.65', box + blocks.join(''));
}

function listHtml(list: List): string {
  const { ordered, start, children } = list;
  const content = children.map((item) => itemHtml(item, isLoose(list))).join('');
  const written = tagged(ordered ? 'ol' : 'ul', 'margin:8px 0 14px;padding-left:24px', content);
  // A list that begins at 3 gets `start="3"`. Only the first match is replaced, which is the outer
  // list, as nested ones come later in the text.
  return Number(start) > 1 ? written.replace('<ol', `<ol start="${start}"`) : written;
}

function tableHtml({ children: rows }: Table): string {
  const content = rows.map(({ children: cells }, row) => {
    // The first row of a Markdown table is its header.
    const tag = row === 0 ? 'th' : 'td';
    return `<tr>${cells.map((cell) => tagged(tag, cellStyle, inline(cell))).join('')}</tr>`;
  });
  return tagged('table', 'margin:8px 0 14px;border-collapse:collapse', content.join(''));
}

function blockHtml(block: RootContent): string {
  switch (block.type) {
    case 'heading': {
      // There are fewer styles than levels, so deeper headings share the last one: level 5 stays
      // `h5` but looks like level 3.
      const style = headingStyles[Math.min(block.depth, headingStyles.length) - 1]!;
      return tagged(`h${block.depth}`, style, inline(block));
    }
    case 'paragraph':
      return tagged('p', 'margin:7px 0;line-height:1.7', inline(block));
    case 'blockquote':
      return `<blockquote>${block.children.map(blockHtml).join('')}</blockquote>`;
    case 'list':
      return listHtml(block);
    case 'table':
      return tableHtml(block);
    case 'code':
      // The tree holds the code without its final line break, so one is added.
      return `<pre><code>${escapeHtml(block.value)}\n</code></pre>`;
    default:
      // Blocks without a case above, such as raw HTML, are left out of the copy.
      return '';
  }
}

/** Converts Markdown to HTML for the clipboard. */
export const markdownHtml = (markdown: string): string =>
  paperMarkdown(markdown).map(blockHtml).join('');
