import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { sourceTextMarkdown } from '#models/transcripts/sourceText.ts';
import { t } from '#i18n/texts.ts';
import { escapeMarkdown } from './escapeMarkdown.ts';
import { tidy } from './tidy.ts';
import { transcriptItems, type TranscriptSource, transcriptTitle } from './transcriptItems.ts';

/** What was written in a moment is Markdown already. */
const written = (detail: TranscriptSource): string[] => [sourceTextMarkdown(detail)];

/** Who spoke and when, and the words below. */
const spoken = (detail: TranscriptSource): string[] => [
  `## ${t('detail.transcriptTab')}`,
  ...transcriptItems(detail).flatMap(({ meta, text }) => [
    ...(meta ? [`**${escapeMarkdown(meta)}**`] : []),
    escapeMarkdown(text),
  ]),
];

/** What was said or written in a moment, in Markdown. */
export const transcriptMarkdown = (detail: TranscriptSource): string =>
  tidy(
    [
      `# ${escapeMarkdown(transcriptTitle(detail))}`,
      ...(isTextSourcedDetail(detail) ? written(detail) : spoken(detail)),
    ].join('\n\n'),
  );
