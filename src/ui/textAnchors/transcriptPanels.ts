import { matchQuoteLine, type TranscriptAnchor } from './transcriptAnchor.ts';

/** Functions that search a transcript, including rows that aren't mounted. */
export interface TranscriptPanelHandlers {
  /** Returns the index of the row that matches the anchors, or -1. */
  find(anchors: readonly TranscriptAnchor[]): number;
  /** Scrolls to a row if it isn't mounted. Resolves to the element of the row. */
  reveal(index: number, signal?: AbortSignal): Promise<HTMLElement | undefined>;
}

const panels = new WeakMap<Element, TranscriptPanelHandlers>();

/** Lets evidence and playback find the rows of a transcript. Returns a function that ends the registration. */
export function registerTranscriptPanel(
  element: HTMLElement,
  handlers: TranscriptPanelHandlers,
): () => void {
  panels.set(element, handlers);
  element.dataset.transcriptPanel = '';
  return () => {
    if (panels.get(element) !== handlers) return;
    panels.delete(element);
    delete element.dataset.transcriptPanel;
  };
}

const isRendered = (element: Element): boolean => element.getClientRects().length > 0;

const renderedIn = (scope: ParentNode, selector: string): HTMLElement[] =>
  [...scope.querySelectorAll<HTMLElement>(selector)].filter(isRendered);

/** Returns the element of a segment if it is mounted and visible. */
export const segmentElement = (scope: ParentNode, segmentId: string): HTMLElement | undefined =>
  renderedIn(scope, `[data-segment-id="${CSS.escape(segmentId)}"]`)[0];

/** Finds the row in a registered transcript, where the row may not be mounted. */
function findInPanels(anchors: readonly TranscriptAnchor[], scope: ParentNode) {
  for (const element of renderedIn(scope, '[data-transcript-panel]')) {
    const panel = panels.get(element);
    const index = panel?.find(anchors) ?? -1;
    if (index >= 0) return { panel: panel!, index };
  }
  return undefined;
}

function findSegment(anchors: readonly TranscriptAnchor[], scope: ParentNode) {
  for (const anchor of anchors) {
    const row = anchor.kind === 'segment' && segmentElement(scope, anchor.segment_id);
    if (row) return row;
  }
  return undefined;
}

function findQuote(anchors: readonly TranscriptAnchor[], scope: ParentNode) {
  const lines = renderedIn(scope, '[data-transcript-line]');
  const texts = lines.map(({ textContent }) => textContent);
  for (const anchor of anchors) {
    const line = anchor.kind === 'quote' && lines[matchQuoteLine(texts, anchor.text)];
    if (line) return line;
  }
  return undefined;
}

/**
 * Returns the element of the transcript that matches the anchors. If its row isn't mounted, the list scrolls there
 * first.
 */
export async function revealTranscriptAnchor(
  anchors: readonly TranscriptAnchor[],
  { scope = document, signal }: { scope?: ParentNode; signal?: AbortSignal } = {},
): Promise<HTMLElement | undefined> {
  if (signal?.aborted) return undefined;
  const row = findInPanels(anchors, scope);
  if (row) return row.panel.reveal(row.index, signal);
  return findSegment(anchors, scope) ?? findQuote(anchors, scope);
}
