/*
 * Converts one block of a summary message to the form that the model stores. The texts as written
 * are read first, together with their speaker mentions; `writeBlockTexts` then inserts the current
 * names, which gives the fallback texts. A matching translation is shown in place of the fallback,
 * separately for `markdown` and `content`. The written texts are kept as `identity`, so that a
 * later change of name can start from them again.
 */
import { mentionsOf } from '#models/speakers/speakerMentions.ts';
import { type SpeakerNameMap, speakerNameOf } from '#models/speakers/speakerNames.ts';
import type { SourceRef } from '#schema/agent/summary/v1/evidence_pb.ts';
import {
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  LiveSummaryContentFormat,
  type RealtimeLiveSummaryBlock,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { LiveSummaryBlock, LiveSummaryCausalSource } from './model.ts';
import { realtimeSegmentID } from './segmentId.ts';
import { writeBlockTexts } from './speakers.ts';
import { pickMarkdownTranslation, pickTextTranslation } from './translations.ts';

export interface BlockContext {
  /** The language of the translation to show. */
  language: string;
  /** The prefix for ids, because two transcription sessions can use the same ids. */
  idPrefix: string;
  /**
   * Current names of the speakers, which are inserted into the texts and also copied into the
   * block's `identity`.
   */
  names: SpeakerNameMap;
  runId?: string;
}

/** Returns undefined if the source is not a line of the transcript. */
function readCausalSource(
  { text, speaker, locator }: SourceRef,
  idPrefix: string,
  names: SpeakerNameMap,
): LiveSummaryCausalSource | undefined {
  if (locator.case !== 'transcriptRange') return undefined;
  const { segmentId, startMs, durationMs } = locator.value;
  const segment_id = realtimeSegmentID(idPrefix, segmentId);
  // A blank segment id stays empty even with a prefix, so it can't refer to a line.
  if (!segment_id) return undefined;
  // The speaker's name comes from the map if possible, then from the message, and last from the
  // speaker id. Empty strings are passed over, and if all are empty, `speaker` is undefined.
  return {
    text,
    speaker:
      (speaker && (speakerNameOf(speaker, names) || speaker.displayName || speaker.speakerId)) ||
      undefined,
    locator: {
      kind: 'transcript',
      segment_id,
      start_ms: Number(startMs),
      duration_ms: Number(durationMs),
    },
  };
}

/** Returns the original texts of a block, with the places that mention speakers. */
function readWrittenTexts(block: RealtimeLiveSummaryBlock) {
  const { markdown, content, annotatedJsonContent: annotatedJson } = block;
  // Mentions are positions in one exact text. The JSON mentions are therefore used only if the
  // annotated JSON equals `content` character for character; otherwise the list is empty. A
  // mention without a range gets offset 0 and length 0.
  return {
    markdown,
    markdown_mentions: mentionsOf(markdown, block.annotatedMarkdown),
    content,
    content_mentions: mentionsOf(content, block.annotatedContent),
    json_mentions:
      annotatedJson?.json === content
        ? annotatedJson.speakerMentions.map(({ jsonPointer, range, speakerId }) => ({
            jsonPointer,
            startOffset: Number(range?.startOffset ?? 0),
            length: Number(range?.length ?? 0),
            speakerId,
          }))
        : [],
  };
}

/** Reads a block, with its texts in the user's language and the current names of the speakers. */
export function readBlock(
  block: RealtimeLiveSummaryBlock,
  { language, idPrefix, names, runId }: BlockContext,
): LiveSummaryBlock {
  const block_type = enumWord(LiveSummaryBlockType, block.blockType) ?? 'unspecified';
  const content_format = enumWord(LiveSummaryContentFormat, block.contentFormat) ?? 'unspecified';
  // Inside the callback, `language` is that of the translation and hides the requested language
  // from the parameters.
  const translations = block.translations.map(({ language, markdown }) => ({ language, markdown }));
  const contentTranslations = block.contentTranslations.map(({ language, text }) => ({
    language,
    text,
  }));
  // Undefined means that no translation fits. The `translated` flag below depends on this, not on
  // a comparison of the texts.
  const markdown = pickMarkdownTranslation(translations, language);
  const content = pickTextTranslation(contentTranslations, language);
  const written = readWrittenTexts(block);
  const texts = writeBlockTexts(written, content_format, names);
  // Used as a condition: a sum of 0 means that no text names a speaker, and the block then gets no
  // `identity`.
  const hasMentions =
    written.markdown_mentions.length +
    written.content_mentions.length +
    written.json_mentions.length;
  // Unusable sources stay in this list as undefined, because a causal analysis refers to sources
  // by index. `segment_ids` leaves them out: for the ids "1", blank and "2", it has two entries,
  // while `causal_sources` has three.
  const sources = block.sources.map((each) => readCausalSource(each, idPrefix, names));
  return {
    block_id: realtimeSegmentID(idPrefix, block.blockId),
    block_type,
    kind: enumWord(LiveSummaryBlockKind, block.kind) ?? 'unspecified',
    ...texts,
    markdown: markdown ?? texts.fallback_markdown,
    translated: markdown !== undefined,
    translations: translations.length > 0 ? translations : undefined,
    content_format,
    content: content ?? texts.fallback_content,
    content_translated: content !== undefined,
    content_translations: contentTranslations.length > 0 ? contentTranslations : undefined,
    segment_ids: sources.flatMap((source) => source?.locator.segment_id ?? []),
    causal_sources: block_type === 'causal_analysis' ? sources : undefined,
    identity: hasMentions
      ? { ...written, names: Object.fromEntries(names), run_id: runId }
      : undefined,
  };
}
