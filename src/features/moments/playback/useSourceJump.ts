import {
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flashElement } from '#features/summary/tree/flashElement.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { scrollToStay } from './scrollToStay.ts';

/** Function that scrolls from evidence in a summary to its place in the transcript. */
export type JumpToSource = (anchors: readonly TranscriptAnchor[]) => void;

interface SourceJumpOptions {
  /** Whether there is a transcript. */
  enabled: boolean;
  /** Whether all lines have loaded. A jump to a missing line waits for them. */
  ready: boolean;
  /** Makes the transcript visible. */
  reveal: () => void;
  onJump?: () => void;
  onResolved?: (element: HTMLElement) => void;
  /** The element that contains the transcript. By default, the whole page is searched. */
  scopeRef?: RefObject<HTMLElement | null>;
}

/** Returns a function that scrolls to the lines behind a statement of the summary and highlights them. */
export function useSourceJump({
  enabled,
  ready,
  reveal,
  onJump,
  onResolved,
  scopeRef,
}: SourceJumpOptions): JumpToSource | undefined {
  const { t } = useTranslation();
  const toast = useToast();
  const [request, setRequest] = useState<{ anchors: readonly TranscriptAnchor[] }>();

  const show = useEffectEvent((element?: HTMLElement) => {
    if (!element && !ready) return;
    setRequest(undefined);
    if (!element) {
      toast(t('summary.jumpNotFound'), 'info');
      return;
    }
    onResolved?.(element);
    // Show the beginning of a long speech, not its middle.
    const isLong = element.offsetHeight > window.innerHeight / 2;
    void scrollToStay(element, isLong ? 'start' : 'center');
    flashElement(element);
  });

  useEffect(() => {
    if (!request) return undefined;
    // While lines are missing, search only by segment id, because a quote could match a wrong line.
    const anchors = request.anchors.filter(({ kind }) => ready || kind === 'segment');
    const search = new AbortController();
    const { signal } = search;
    void revealTranscriptAnchor(anchors, { scope: scopeRef?.current ?? document, signal }).then(
      (element) => signal.aborted || show(element),
    );
    return () => search.abort();
  }, [request, ready, scopeRef]);

  const before = useRef({ onJump, reveal });
  useLayoutEffect(() => {
    before.current = { onJump, reveal };
  });
  const jump = useCallback<JumpToSource>((anchors) => {
    before.current.onJump?.();
    before.current.reveal();
    setRequest({ anchors });
  }, []);
  return enabled ? jump : undefined;
}
