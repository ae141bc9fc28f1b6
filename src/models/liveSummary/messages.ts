/*
 * Turns protobuf messages into updates and stored snapshots into whole models. A snapshot takes
 * the same path as a live message: it is wrapped as a final change, parsed by
 * `parseLiveSummaryUpdate` and applied to an empty summary. Speaker names in blocks are handled by
 * `readBlock`, while a snapshot that is a single text gets its names here, before parsing.
 */
import { currentLanguage } from '#i18n/languages.ts';
import type { SpeakerMap, SpeakerMapMessage } from '#models/speakers/map/speakerMap.ts';
import {
  annotateSpeakerText,
  mentionsOf,
  rewriteSpeakerMentionsSafely,
} from '#models/speakers/speakerMentions.ts';
import { speakerNamesFromMap } from '#models/speakers/speakerNames.ts';
import type {
  LiveSummarySnapshot,
  RealtimeLiveSummaryInput,
  RealtimeLiveSummaryUpdate,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { applyLiveSummaryUpdate, type LiveSummaryUpdate } from './applyUpdate.ts';
import { emptyLiveSummary, type LiveSummaryModel } from './model.ts';
import { type BlockContext, readBlock } from './readBlock.ts';
import { realtimeSegmentID } from './segmentId.ts';
import { pickMarkdownTranslation } from './translations.ts';

type Change = Pick<
  RealtimeLiveSummaryInput | RealtimeLiveSummaryUpdate,
  'revision' | 'final' | 'translations' | 'change'
>;

interface ReadingOptions extends Partial<Omit<BlockContext, 'names'>> {
  speakerMap?: SpeakerMap | SpeakerMapMessage;
}

/** Returns undefined for a message without a change. */
export function parseLiveSummaryUpdate(
  { revision, final, translations, change }: Change,
  { language = currentLanguage(), idPrefix = '', speakerMap, runId }: ReadingOptions = {},
): LiveSummaryUpdate | undefined {
  const envelope = { revision: Number(revision), final };
  switch (change.case) {
    case 'fullMarkdown': {
      // Undefined if no translation fits the language. The original is passed along in any case,
      // as `fallback_markdown`.
      const markdown = pickMarkdownTranslation(translations, language);
      return { ...envelope, kind: 'full_markdown', markdown, fallback_markdown: change.value };
    }
    case 'appendText': {
      const text = pickMarkdownTranslation(translations, language);
      return { ...envelope, kind: 'append_text', text, fallback_text: change.value };
    }
    case 'blocks': {
      const { full, deletes, upserts } = change.value;
      // The same prefix goes to the deleted ids and to the blocks, since a delete only takes
      // effect if its id equals a stored `block_id`.
      const context = { language, idPrefix, names: speakerNamesFromMap(speakerMap), runId };
      return {
        ...envelope,
        kind: 'blocks',
        full,
        deletes: deletes.map((id) => realtimeSegmentID(idPrefix, id)),
        upserts: upserts.map((block) => readBlock(block, context)),
      };
    }
    default:
      return undefined;
  }
}

/** Reads the live summary that is stored with a moment. Returns undefined if the summary is empty. */
export function parseLiveSummarySnapshot(
  snapshot: LiveSummarySnapshot,
  options: Omit<ReadingOptions, 'idPrefix'> = {},
): LiveSummaryModel | undefined {
  const { contentRevision, blocks, markdownFallback, annotatedMarkdownFallback } = snapshot;
  if (contentRevision <= 0n) return undefined;
  const names = speakerNamesFromMap(options.speakerMap);
  const mentions = mentionsOf(markdownFallback, annotatedMarkdownFallback);
  // Blocks replace the fallback text only if they are the complete summary: marked as full,
  // without deletes and with at least one block.
  const isWhole = blocks?.full && blocks.deletes.length === 0 && blocks.upserts.length > 0;
  // The names are inserted into the original text only. Translations are passed on as they are.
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
  // Can't be undefined, because `change` has one of two cases that the parser handles.
  const update = parseLiveSummaryUpdate(change, options)!;
  if (update.kind === 'full_markdown') {
    // Built from the text before the names were inserted, because the mentions are offsets into
    // it. In "X asks", a mention with offset 0 and length 1 is the "X"; in "Ann asks" it would
    // cover just the "A".
    const identity = annotateSpeakerText(markdownFallback, mentions, names);
    update.markdown_identity = identity && { ...identity, runId: options.runId };
  }
  const model = applyLiveSummaryUpdate(emptyLiveSummary, update);
  // Text that is only whitespace counts as empty unless there are blocks.
  return model.blocks.length > 0 || model.markdown.trim() ? model : undefined;
}
