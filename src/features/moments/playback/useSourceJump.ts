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
import { useToast } from '#ui/toast/useToast.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { scrollToStay } from './scrollToStay.ts';

/** Leads from a piece of evidence to the place in the transcript. `origin` is what the user pressed. */
export type JumpToSource = (anchors: readonly TranscriptAnchor[], origin?: HTMLElement) => void;

interface SourceJumpOptions {
  /** False where there is no transcript to jump to. */
  enabled: boolean;
  /** False while lines are still on their way. A jump to one of them waits for it. */
  ready: boolean;
  /** Shows the transcript. */
  reveal: () => void;
  onJump?: (origin?: HTMLElement) => void;
  onResolved?: (element: HTMLElement) => void;
  /** Where the transcript is looked for; in the whole page, when not given. */
  scopeRef?: RefObject<HTMLElement | null>;
}

/** Scrolls to the words that a summary refers to, and lets them light up. */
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
    // Of a long speech the beginning is shown, not its middle.
    const isLong = element.offsetHeight > window.innerHeight / 2;
    void scrollToStay(element, isLong ? 'start' : 'center');
    flashElement(element);
  });

  useEffect(() => {
    if (!request) return undefined;
    // Among the first lines, a quote would be found where only its beginning was said.
    const anchors = request.anchors.filter(({ kind }) => ready || kind === 'segment');
    const search = new AbortController();
    const { signal } = search;
    void revealTranscriptAnchor(anchors, { scope: scopeRef?.current ?? document, signal })
      // A failed search leaves the page as it is.
      .then((element) => signal.aborted || show(element));
    return () => search.abort();
  }, [request, ready, scopeRef]);

  const before = useRef({ onJump, reveal });
  useLayoutEffect(() => {
    before.current = { onJump, reveal };
  });
  const jump = useCallback<JumpToSource>((anchors, origin) => {
    before.current.onJump?.(origin);
    before.current.reveal();
    setRequest({ anchors });
  }, []);
  return enabled ? jump : undefined;
}
