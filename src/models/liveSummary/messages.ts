import type { SourceRef } from '#schema/agent/summary/v1/evidence_pb.ts';
import {
  type LiveSummarySnapshot,
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  LiveSummaryContentFormat,
  type RealtimeLiveSummaryBlock,
  type RealtimeLiveSummaryInput,
  type RealtimeLiveSummaryUpdate,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { realtimeSegmentID } from './segmentId.ts';
import {
  annotateSpeakerText,
  mentionsOf,
  rewriteSpeakerMentionsSafely,
} from '#models/speakers/speakerMentions.ts';
import type { SpeakerMap, SpeakerMapMessage } from '#models/speakers/map/speakerMap.ts';
import {
  type SpeakerNameMap,
  speakerNameOf,
  speakerNamesFromMap,
} from '#models/speakers/speakerNames.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { applyLiveSummaryUpdate, type LiveSummaryUpdate } from './applyUpdate.ts';
import { pickMarkdownTranslation, pickTextTranslation } from './translations.ts';
import {
  emptyLiveSummary,
  type LiveSummaryBlock,
  type LiveSummaryCausalSource,
  type LiveSummaryModel,
} from './model.ts';
import { writeBlockTexts } from './speakers.ts';

type Change = Pick<
  RealtimeLiveSummaryInput | RealtimeLiveSummaryUpdate,
  'revision' | 'final' | 'translations' | 'change'
>;

interface BlockContext {
  language: string;
  /** The prefix for ids, because two transcription sessions can use the same ids. */
  idPrefix: string;
  names: SpeakerNameMap;
  runId?: string;
}

/** Returns undefined if the source is not a line of the transcript. */
export function parseLiveSummaryCausalSource(
  { text, speaker, locator }: SourceRef,
  idPrefix: string,
  names: SpeakerNameMap,
): LiveSummaryCausalSource | undefined {
  if (locator.case !== 'transcriptRange') return undefined;
  const { segmentId, startMs, durationMs } = locator.value;
  const segment_id = realtimeSegmentID(idPrefix, segmentId);
  if (!segment_id) return undefined;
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

function parseBlock(
  block: RealtimeLiveSummaryBlock,
  { language, idPrefix, names, runId }: BlockContext,
): LiveSummaryBlock {
  const block_type = enumWord(LiveSummaryBlockType, block.blockType) ?? 'unspecified';
  const content_format = enumWord(LiveSummaryContentFormat, block.contentFormat) ?? 'unspecified';
  const translations = block.translations.map(({ language, markdown }) => ({ language, markdown }));
  const contentTranslations = block.contentTranslations.map(({ language, text }) => ({
    language,
    text,
  }));
  const markdown = pickMarkdownTranslation(translations, language);
  const content = pickTextTranslation(contentTranslations, language);
  const written = readWrittenTexts(block);
  const texts = writeBlockTexts(written, content_format, names);
  const hasMentions =
    written.markdown_mentions.length +
    written.content_mentions.length +
    written.json_mentions.length;
  const sources = block.sources.map((each) => parseLiveSummaryCausalSource(each, idPrefix, names));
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

/** Returns undefined for a message without a change. */
export function parseLiveSummaryUpdate(
  { revision, final, translations, change }: Change,
  language: string = currentLanguage(),
  idPrefix = '',
  speakerMap?: SpeakerMap | SpeakerMapMessage,
  runId?: string,
): LiveSummaryUpdate | undefined {
  const envelope = { revision: Number(revision), final };
  switch (change.case) {
    case 'fullMarkdown': {
      const markdown = pickMarkdownTranslation(translations, language);
      return { ...envelope, kind: 'full_markdown', markdown, fallback_markdown: change.value };
    }
    case 'appendText': {
      const text = pickMarkdownTranslation(translations, language);
      return { ...envelope, kind: 'append_text', text, fallback_text: change.value };
    }
    case 'blocks': {
      const { full, deletes, upserts } = change.value;
      const context = { language, idPrefix, names: speakerNamesFromMap(speakerMap), runId };
      return {
        ...envelope,
        kind: 'blocks',
        full,
        deletes: deletes.map((id) => realtimeSegmentID(idPrefix, id)),
        upserts: upserts.map((block) => parseBlock(block, context)),
      };
    }
    default:
      return undefined;
  }
}

/** Reads the live summary that is stored with a moment. Returns undefined if the summary is empty. */
export function parseLiveSummarySnapshot(
  snapshot: LiveSummarySnapshot,
  speakerMap?: SpeakerMap | SpeakerMapMessage,
  language: string = currentLanguage(),
  runId?: string,
): LiveSummaryModel | undefined {
  const { contentRevision, blocks, markdownFallback, annotatedMarkdownFallback } = snapshot;
  if (contentRevision <= 0n) return undefined;
  const names = speakerNamesFromMap(speakerMap);
  const mentions = mentionsOf(markdownFallback, annotatedMarkdownFallback);
  const isWhole = blocks?.full && blocks.deletes.length === 0 && blocks.upserts.length > 0;
  const change: Change = {
    revision: contentRevision,
    final: true,
    translations: snapshot.markdownTranslations,
    change: isWhole
      ? { case: 'blocks', value: blocks }
      : {
          case: 'fullMarkdown',
          value: rewriteSpeakerMentionsSafely(markdownFallback, mentions, names),
        },
  };
  const update = parseLiveSummaryUpdate(change, language, '', speakerMap, runId)!;
  if (update.kind === 'full_markdown') {
    const identity = annotateSpeakerText(markdownFallback, mentions, names);
    update.markdown_identity = identity && { ...identity, runId };
  }
  const model = applyLiveSummaryUpdate(emptyLiveSummary, update);
  return model.blocks.length > 0 || model.markdown.trim() ? model : undefined;
}
