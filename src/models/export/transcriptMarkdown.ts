import { t } from '#i18n/texts.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { sourceTextMarkdown } from '#models/transcripts/sourceText.ts';
import { escapeMarkdown } from './escapeMarkdown.ts';
import { tidy } from './tidy.ts';
import { transcriptItems, type TranscriptSource, transcriptTitle } from './transcriptItems.ts';

/** Returns the text of a note, which is Markdown already. */
const written = (detail: TranscriptSource): string[] => [sourceTextMarkdown(detail)];

/** Returns the transcript. The speaker and the time precede each segment. */
const spoken = (detail: TranscriptSource): string[] => [
  `## ${t('detail.transcriptTab')}`,
  ...transcriptItems(detail).flatMap(({ meta, text }) => [
    ...(meta ? [`**${escapeMarkdown(meta)}**`] : []),
    escapeMarkdown(text),
  ]),
];

/** Writes the transcript of a recording, or the text of a note, in Markdown. */
export const transcriptMarkdown = (detail: TranscriptSource): string =>
  tidy(
    [
      `# ${escapeMarkdown(transcriptTitle(detail))}`,
      ...(isTextSourcedDetail(detail) ? written(detail) : spoken(detail)),
    ].join('\n\n'),
  );
