import { liveSummaryBlocksFromMarkdown } from './markdownBlocks.ts';
import {
  emptyLiveSummary,
  emptyTransport,
  type FrozenLiveSummary,
  isLiveSummaryIncomplete,
  type LiveSummaryBlock,
  type LiveSummaryModel,
  paragraphs,
} from './model.ts';

/** Keeps the summary so far as a fixed part, so that another connection can continue the summary. */
export function interruptLiveSummary(model: LiveSummaryModel): LiveSummaryModel {
  const { markdown, blocks, markdown_identity, nativeProgress } = model;
  return {
    ...emptyLiveSummary,
    markdown,
    blocks,
    interrupted: true,
    incomplete: isLiveSummaryIncomplete(model),
    nativeProgress,
    previousTransports: { markdown, blocks, markdown_identity },
    currentTransport: emptyTransport,
  };
}

const blocksOf = ({ blocks, markdown }: FrozenLiveSummary, before = 0): LiveSummaryBlock[] =>
  blocks.length > 0 ? blocks : liveSummaryBlocksFromMarkdown(markdown, before);

/**
 * Joins the parts of a summary from several connections. If one part consists of blocks, the other part is split into
 * blocks, too.
 */
export function joinTransports(
  previous: FrozenLiveSummary,
  current: FrozenLiveSummary,
): Pick<LiveSummaryModel, 'markdown' | 'blocks'> {
  const markdown = paragraphs([previous.markdown, current.markdown].filter(Boolean));
  if (previous.blocks.length === 0 && current.blocks.length === 0) return { markdown, blocks: [] };
  const earlier = blocksOf(previous);
  return { markdown, blocks: [...earlier, ...blocksOf(current, earlier.length)] };
}

/** Applies a change to the part of the summary from each connection. Returns the same summary if nothing changes. */
export function changeEachPart(
  model: LiveSummaryModel,
  change: <State extends FrozenLiveSummary>(state: State) => State,
): LiveSummaryModel {
  const { previousTransports: previous, currentTransport: current = emptyTransport } = model;
  // If the connection was never interrupted, the model itself is the only part.
  if (!previous) return change(model);
  const [earlier, latest] = [change(previous), change(current)];
  if (earlier === previous && latest === current) return model;
  return {
    ...model,
    ...joinTransports(earlier, latest),
    previousTransports: earlier,
    currentTransport: latest,
  };
}

/**
 * Applies a change to each block. Returns the same list if no block changes, so that React doesn't render the list
 * again.
 */
export function changeEachBlock(
  blocks: LiveSummaryBlock[],
  change: (block: LiveSummaryBlock) => LiveSummaryBlock,
): LiveSummaryBlock[] {
  const changed = blocks.map(change);
  return changed.some((block, index) => block !== blocks[index]) ? changed : blocks;
}
