/*
 * Each change of the active segment or of the settings starts a new run, which finds the row,
 * scrolls to it if needed and then listens for scrolling by the user. One abort signal per run
 * ends a pending reveal and removes the listeners.
 */
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { isScrollKey } from '#ui/page/scrollWithKeys.ts';
import { revealTranscriptAnchor, segmentElement } from '#ui/textAnchors/transcriptPanels.ts';
import { followScrollTo } from './followScroll.ts';

interface PlaybackFollow {
  /** The segment that is being played. */
  activeSegmentId?: string;
  following: boolean;
  /** Whether the transcript is visible. */
  enabled: boolean;
  playing: boolean;
  /** Each new number scrolls to the active segment once, even if playback is paused. */
  forceKey?: number;
  /** Called when the user scrolls. */
  onStop: () => void;
  scopeRef: RefObject<HTMLElement | null>;
}

/** Keeps the segment that is being played in view. */
export function usePlaybackFollow({
  activeSegmentId,
  following,
  enabled,
  playing,
  forceKey = 0,
  onStop,
  scopeRef,
}: PlaybackFollow): void {
  // Starts with the first number, so mounting alone forces no scroll.
  const seenForceKey = useRef(forceKey);
  const stop = useEffectEvent(onStop);

  useEffect(() => {
    if (!enabled || !following || !activeSegmentId) return undefined;
    const forced = forceKey !== seenForceKey.current;
    // Stored only after the check above, so a request made while following is off stays pending.
    // If the number goes from 0 to 1 then, the next active run still sees 1 against 0 and scrolls.
    seenForceKey.current = forceKey;
    const scope = scopeRef.current ?? document;
    const run = new AbortController();
    const { signal } = run;

    async function follow(segment_id: string) {
      // While paused and not forced, an existing row only gets the listeners.
      const scrolls = playing || forced;
      const row =
        segmentElement(scope, segment_id) ??
        (scrolls
          ? await revealTranscriptAnchor([{ kind: 'segment', segment_id }], { scope, signal })
          : undefined);
      if (!row || signal.aborted) return;
      if (scrolls) followScrollTo(row, forced);
      const stopFollowing = () => {
        // Aborting first removes the listeners, so one run reports at most one stop.
        run.abort();
        stop();
      };
      const scroller = scrollParentOf(row) ?? window;
      // Listens for input rather than `scroll` events, which `followScrollTo` also causes.
      scroller.addEventListener('wheel', stopFollowing, { signal, passive: true });
      scroller.addEventListener('touchmove', stopFollowing, { signal, passive: true });
      const stopByKey = (event: KeyboardEvent) => isScrollKey(event) && stopFollowing();
      document.addEventListener('keydown', stopByKey, { signal });
    }
    void follow(activeSegmentId);
    return () => run.abort();
  }, [activeSegmentId, following, enabled, playing, forceKey, scopeRef]);
}
