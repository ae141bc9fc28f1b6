import { t } from '#texts/texts.ts';
import { tidy } from './tidy.ts';
import { transcriptItems, type TranscriptSource } from './transcriptItems.ts';

/** What was said is no Markdown, whatever signs are in it. */
const literal = (text: string): string =>
  text
    .replace(/[\\`*_[\]<>~|]/g, '\\$&')
    .replace(/^(\s*)([#+-]|=+$)/gm, '$1\\$2')
    .replace(/^(\s*\d+)([.)])/gm, '$1\\$2');

/** A transcript in Markdown: who spoke and when, and the words below. */
export const transcriptMarkdown = (
  detail: TranscriptSource & { moment: { title: string } },
): string =>
  tidy(
    [
      `# ${literal(detail.moment.title)}`,
      `## ${t('detail.transcriptTab')}`,
      ...transcriptItems(detail).flatMap(({ meta, text }) => [
        ...(meta ? [`**${literal(meta)}**`] : []),
        literal(text),
      ]),
    ].join('\n\n'),
  );
