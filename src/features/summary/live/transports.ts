import {
  emptyLiveSummary,
  emptyTransport,
  type FrozenLiveSummary,
  isLiveSummaryIncomplete,
  joinTransports,
  type LiveSummaryBlock,
  type LiveSummaryModel,
} from './model.ts';

/** Freezes what is there before another connection goes on with the summary. */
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

/** Changes the summary wherever it is kept. One in which nothing changes is given back as it is. */
export function changeEachTransport(
  model: LiveSummaryModel,
  change: <State extends FrozenLiveSummary>(state: State) => State,
): LiveSummaryModel {
  const { previousTransports: previous, currentTransport: current = emptyTransport } = model;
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

/** The same list when no block changes, so that nothing is drawn again. */
export function changeEachBlock(
  blocks: LiveSummaryBlock[],
  change: (block: LiveSummaryBlock) => LiveSummaryBlock,
): LiveSummaryBlock[] {
  const changed = blocks.map(change);
  return changed.some((block, index) => block !== blocks[index]) ? changed : blocks;
}
