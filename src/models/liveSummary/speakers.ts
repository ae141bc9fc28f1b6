/*
 * Puts the current names of speakers into a live summary. A part with blocks is renamed block by
 * block, a part without blocks through its markdown. Both ways compare the names stored in the
 * identity with the new ones and then rewrite the original text in the identity, not the text on
 * display, so repeated renames don't build on each other. The names used go back into the identity
 * for the next comparison. Unchanged blocks and parts keep their object identity, by which
 * changeEachPart and changeEachBlock detect that nothing happened.
 */
import { rewriteJsonSpeakerMentions } from '#models/speakers/jsonSpeakerMentions.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import {
  annotateSpeakerText,
  rewriteSpeakerMentionsSafely,
  type SpeakerMentionIdentity,
} from '#models/speakers/speakerMentions.ts';
import { type SpeakerNameMap, speakerNamesFromMap } from '#models/speakers/speakerNames.ts';
import {
  type FrozenLiveSummary,
  joinBlockMarkdown,
  type LiveSummaryBlock,
  type LiveSummaryBlockIdentity,
  type LiveSummaryModel,
} from './model.ts';
import { changeEachBlock, changeEachPart } from './transports.ts';

/** Returns the original texts of a block with the current names of the speakers. */
export const writeBlockTexts = (
  written: Omit<LiveSummaryBlockIdentity, 'names'>,
  format: LiveSummaryBlock['content_format'],
  names: SpeakerNameMap,
) => ({
  fallback_markdown: rewriteSpeakerMentionsSafely(
    written.markdown,
    written.markdown_mentions,
    names,
  ),
  fallback_content:
    format === 'json'
      ? rewriteJsonSpeakerMentions(written.content, written.json_mentions, names)
      : rewriteSpeakerMentionsSafely(written.content, written.content_mentions, names),
});

interface ShownNames {
  names: Record<string, string>;
  runId?: string;
}

/** Whether a text needs other names. Texts of other runs don't, because speaker ids are only valid within their run. */
function needsNames(shown: ShownNames, names: SpeakerNameMap, runId?: string): boolean {
  if (shown.runId && runId && shown.runId !== runId) return false;
  // A text without a run id needs a rewrite even if its names are right, because the rewrite
  // stores the run id. From then on, the check for other runs applies to it.
  const lacksRunId = !shown.runId && Boolean(runId);
  // Comparing the sizes finds speakers that were removed: if a text shows s1 and s2 and the map
  // holds s1 alone, each name in the map still matches, but 2 !== 1.
  return (
    lacksRunId ||
    Object.keys(shown.names).length !== names.size ||
    [...names].some(([id, name]) => shown.names[id] !== name)
  );
}

function renameInBlock(
  block: LiveSummaryBlock,
  names: SpeakerNameMap,
  runId?: string,
): LiveSummaryBlock {
  const { identity } = block;
  if (!identity || !needsNames({ ...identity, runId: identity.run_id }, names, runId)) return block;
  const texts = writeBlockTexts(identity, block.content_format, names);
  // The fallback texts get the new names even if the block is translated. The displayed texts are
  // decided one by one, since markdown can be translated while content isn't.
  return {
    ...block,
    ...texts,
    markdown: block.translated ? block.markdown : texts.fallback_markdown,
    content: block.content_translated ? block.content : texts.fallback_content,
    identity: {
      ...identity,
      names: Object.fromEntries(names),
      run_id: identity.run_id || runId,
    },
  };
}

function renameInText<State extends FrozenLiveSummary>(
  state: State,
  names: SpeakerNameMap,
  runId?: string,
): State {
  const { markdown_identity: identity } = state;
  if (!identity || !needsNames(identity, names, runId)) return state;
  return {
    ...state,
    markdown: rewriteSpeakerMentionsSafely(identity.text, identity.mentions, names),
    markdown_identity: {
      ...identity,
      names: Object.fromEntries(names),
      runId: identity.runId || runId,
    },
  };
}

/**
 * Updates the names of speakers in the summary. Translations keep the old names, because the service marks mentions
 * only in the original texts.
 */
export function rewriteLiveSummarySpeakers(
  model: LiveSummaryModel,
  speakerMap: SpeakerMap,
  runId?: string,
): LiveSummaryModel {
  const names = speakerNamesFromMap(speakerMap);
  return changeEachPart(model, (state) => {
    if (state.blocks.length === 0) return renameInText(state, names, runId);
    const blocks = changeEachBlock(state.blocks, (block) => renameInBlock(block, names, runId));
    // The markdown of a part repeats the texts of its blocks, so it would show the old names if it
    // weren't joined again.
    return blocks === state.blocks
      ? state
      : { ...state, blocks, markdown: joinBlockMarkdown(blocks) };
  });
}

/** Returns the places where a text of a block mentions speakers, or undefined for a translation. */
export function blockMentionIdentity(
  { identity, translated, content_translated }: LiveSummaryBlock,
  field: 'markdown' | 'content',
): SpeakerMentionIdentity | undefined {
  // The stored mentions describe the original text, so they don't fit a translated one.
  if (!identity || (field === 'markdown' ? translated : content_translated)) return undefined;
  const names = new Map(Object.entries(identity.names));
  const annotated = annotateSpeakerText(identity[field], identity[`${field}_mentions`], names);
  return annotated && { ...annotated, runId: identity.run_id };
}
