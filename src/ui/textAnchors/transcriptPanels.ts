import { matchQuoteLine, type TranscriptAnchor } from './transcriptAnchor.ts';

/** How a transcript on the page is searched, also where most of its rows are not drawn. */
export interface TranscriptPanelHandlers {
  /** The row that an anchor leads to, or -1. */
  find(anchors: readonly TranscriptAnchor[]): number;
  /** Brings the row into the page. */
  reveal(index: number, signal?: AbortSignal): Promise<HTMLElement | undefined>;
}

const panels = new WeakMap<Element, TranscriptPanelHandlers>();

/** Lets evidence and playback find a transcript. Returns what stops it. */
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

/** The row of a segment, if it is in the page and shown. */
export const segmentElement = (scope: ParentNode, segmentId: string): HTMLElement | undefined =>
  renderedIn(scope, `[data-segment-id="${CSS.escape(segmentId)}"]`)[0];

/** The element of the transcript that the anchors lead to. A long list draws its row first. */
export async function revealTranscriptAnchor(
  anchors: readonly TranscriptAnchor[],
  { scope = document, signal }: { scope?: ParentNode; signal?: AbortSignal } = {},
): Promise<HTMLElement | undefined> {
  if (signal?.aborted) return undefined;
  for (const panel of renderedIn(scope, '[data-transcript-panel]')) {
    const handlers = panels.get(panel);
    const index = handlers?.find(anchors) ?? -1;
    if (index >= 0) return handlers!.reveal(index, signal);
  }
  for (const anchor of anchors) {
    const row = anchor.kind === 'segment' && segmentElement(scope, anchor.segment_id);
    if (row) return row;
  }
  const lines = renderedIn(scope, '[data-transcript-line]');
  const texts = lines.map(({ textContent }) => textContent);
  for (const anchor of anchors) {
    const line = anchor.kind === 'quote' && lines[matchQuoteLine(texts, anchor.text)];
    if (line) return line;
  }
  return undefined;
}
