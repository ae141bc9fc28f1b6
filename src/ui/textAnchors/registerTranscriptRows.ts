import { nextFrame } from '#base/nextFrame.ts';
import type { ListHandle } from '#ui/list/listProps.ts';
import { findAnchorIndex } from './transcriptAnchor.ts';
import { registerTranscriptPanel } from './transcriptPanels.ts';

/** How many frames to wait until the list has rendered a row after scrolling to it. */
const mostFrames = 60;

interface TranscriptRows {
  rows: readonly { segment_id?: string; text: string }[];
  /** Name of the attribute that contains the index of a row. */
  indexAttribute: string;
  list: () => ListHandle | null;
}

/**
 * Lets evidence and playback find the rows of a list, including those that aren't mounted. Returns a function that ends
 * the registration.
 */
export function registerTranscriptRows(
  panel: HTMLElement,
  { rows, indexAttribute, list }: TranscriptRows,
): () => void {
  let newest = 0;
  const rowAt = (index: number) => {
    const row = panel.querySelector<HTMLElement>(`[${indexAttribute}="${index}"]`);
    return row?.getClientRects().length ? row : undefined;
  };

  const unregister = registerTranscriptPanel(panel, {
    find: (anchors) => findAnchorIndex(rows, anchors),
    async reveal(index, signal) {
      const search = ++newest;
      const drawn = rowAt(index);
      if (drawn) return drawn;
      list()?.scrollToIndex(index);
      for (let frame = 0; frame < mostFrames; frame++) {
        await nextFrame();
        if (signal?.aborted || search !== newest || !panel.isConnected) return undefined;
        const row = rowAt(index);
        if (row) return row;
      }
      return undefined;
    },
  });
  return () => {
    newest++;
    unregister();
  };
}
