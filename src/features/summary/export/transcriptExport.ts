import { tidy } from '#models/export/tidy.ts';
import { transcriptItems, transcriptTitle } from '#models/export/transcriptItems.ts';
import { transcriptMarkdown } from '#models/export/transcriptMarkdown.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { sourceTextMarkdown } from '#models/transcripts/sourceText.ts';
import { hideEscaped, showEscaped } from '#ui/markdown/escapedSigns.ts';
import { element, headingStyles, page } from './clipboardText.ts';
import { markdownHtml } from './markdownHtml.ts';

/** Returns the transcript as plain text under the heading `label`, or the text of a note without a heading. */
export function transcriptText(detail: MomentDetail, label: string): string {
  const title = transcriptTitle(detail);
  // A written text is Markdown. A transcript of speech is plain text, and is copied unchanged.
  if (isTextSourcedDetail(detail))
    return tidy(`${title}\n\n${showEscaped(hideEscaped(sourceTextMarkdown(detail)))}`);
  const items = transcriptItems(detail).flatMap(({ meta, text }) =>
    meta ? [meta, text, ''] : [text, ''],
  );
  return tidy([title, '', label, '', ...items].join('\n'));
}

/** Returns the transcript as HTML for the clipboard. */
export function transcriptHtml(detail: MomentDetail, label: string): string {
  if (isTextSourcedDetail(detail)) return page([markdownHtml(transcriptMarkdown(detail))]);
  const items = transcriptItems(detail).map(({ meta, text }) => {
    const paragraph = element('p', 'margin:0 0 12px;line-height:1.7', text);
    if (!meta) return paragraph;
    const speaker = element('strong', 'font-weight:700', meta);
    return `<p style="margin:16px 0 5px;color:#5f6368">${speaker}</p>${paragraph}`;
  });
  return page([
    element('h1', headingStyles[0]!, transcriptTitle(detail)),
    element('h2', headingStyles[1]!, label),
    ...items,
  ]);
}
