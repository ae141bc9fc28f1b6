import { isOwnPicture } from '#ui/markdown/pictures.ts';
import type { InlineMode } from './editorExtensions.ts';
import { asLines, withPlainCells } from './plainCells.ts';
import { withWordLists } from './wordLists.ts';

const superscript: Record<string, string> = Object.fromEntries(
  [...'0123456789+-−'].map((figure, index) => [figure, '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻'[index]!]),
);

/** Superscript text, as web pages and word processors write it. */
const superscriptElements = [
  'sup',
  ...['', ' '].map((gap) => `[style*="vertical-align:${gap}super"]`),
];

/**
 * Replaces superscript digits with Unicode characters, because Markdown has no superscript, and "10⁶" would become
 * "106".
 */
function withSuperscriptDigits(html: string): string {
  if (!/<sup\b|:\s?super\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const element of body.querySelectorAll(superscriptElements.join())) {
    const figures = element.textContent.trim();
    if (/^[\d+−-]+$/.test(figures))
      element.textContent = Array.from(figures, (figure) => superscript[figure]!).join('');
  }
  return body.innerHTML;
}

/** Excludes table cells, because they can't contain tasks. */
const taskBox = 'ul > li input[type=checkbox]:not(:is(td, th) *)';

/**
 * Converts list items with a checkbox to tasks. The editor recognizes a task by its data attributes, and reads its
 * content from the first element inside.
 */
function withTasks(html: string): string {
  if (!/\btype=["']?checkbox/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const box of body.querySelectorAll<HTMLInputElement>(taskBox)) {
    const item = box.closest('li')!;
    box.remove();
    item.append(asLines(item));
    Object.assign(item.dataset, { type: 'taskItem', checked: String(box.checked) });
    item.parentElement!.dataset.type = 'taskList';
  }
  return body.innerHTML;
}

/** Whether the HTML was copied from this editor. */
const isOwn = (html: string): boolean => html.includes('data-pm-slice');

/**
 * Removes pictures that other readers can't load, and pictures that are contained in the HTML, because they are too
 * long for a text.
 */
const withoutLocalPictures = (html: string): string =>
  html.replaceAll(/<img\b[^>]*\ssrc=["']?(?:blob|data|file):[^>]*>/gi, '');

/** Whether the HTML contains a picture that all readers of the text can load. */
export function hasSharedPicture(html: string): boolean {
  const { body } = new DOMParser().parseFromString(withoutLocalPictures(html), 'text/html');
  return [...body.querySelectorAll('img')].some((picture) =>
    isOwnPicture(picture.getAttribute('src') ?? ''),
  );
}

/** Converts pasted HTML to HTML that the editor can read. */
export function pastedHtml(html: string, inline?: InlineMode): string {
  const text = isOwn(html) ? html : withTasks(withSuperscriptDigits(withoutLocalPictures(html)));
  // Add a space after each table cell. Otherwise, the text of neighbouring cells would be joined.
  return inline ? text.replaceAll(/<\/t[dh]>/gi, ' $&') : withPlainCells(withWordLists(text));
}
