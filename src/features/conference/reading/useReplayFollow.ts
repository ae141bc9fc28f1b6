/*
 * Keeps the playing transcript line in view by scrolling the panel, and stops once the user
 * scrolls by wheel, touch or keyboard. A small mode state decides whether a new active line causes
 * a scroll. If it does, the line's element is looked up or revealed first, and then the panel
 * scrolls within the band that a floating video leaves free. A seek or a call of `resume` starts
 * the following again.
 */
import { type RefObject, useEffect, useState } from 'react';
import { followScrollTop, needsFollowScroll } from '#features/moments/playback/followScroll.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { revealTranscriptAnchor, segmentElement } from '#ui/textAnchors/transcriptPanels.ts';
import type { PlaybackPosition } from './playbackPosition.ts';
import { readingBand } from './readingBand.ts';

/**
 * The attribute is only set while the video floats, so a video in its normal place doesn't reduce
 * the band.
 */
const floatingVideo = (panel: HTMLElement) =>
  panel.closest('[data-conference-reading]')?.querySelector('[data-floating]');

function scrollToLine(panel: HTMLElement, line: HTMLElement): void {
  const view = { width: window.innerWidth, height: window.innerHeight };
  const video = floatingVideo(panel)?.getBoundingClientRect();
  const band = readingBand(panel.getBoundingClientRect(), view, video);
  const target = line.getBoundingClientRect();
  if (!needsFollowScroll(target, band)) return;
  const height = band.bottom - band.top;
  const { scrollTop } = panel;
  const top = followScrollTop({ scrollTop, top: band.top, height }, target.top);
  // A jump of more than one band height is instant. With a band from 200 to 788, moving by 600
  // pixels jumps, and moving by 500 is smooth unless the user prefers reduced motion.
  const isFar = Math.abs(top - scrollTop) > height;
  panel.scrollTo({ top, behavior: isFar || prefersReducedMotion() ? 'instant' : 'smooth' });
}

const scrollKeys = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End'];

interface ReplayFollow extends Omit<PlaybackPosition, 'positionMs'> {
  /** The element that scrolls. */
  panelRef: RefObject<HTMLElement | null>;
  /** Id of the transcript line that is playing. */
  activeSegmentId?: string;
}

/** `waiting`: the user hasn't used the replay yet. `left`: the user has scrolled away. */
type Mode = 'waiting' | 'following' | 'left';

/** Scrolls the transcript to the line that is playing, until the user scrolls away. */
export function useReplayFollow({
  panelRef,
  activeSegmentId,
  playing,
  seekVersion,
}: ReplayFollow): { following: boolean; resume: () => void } {
  // A panel that mounts after a seek follows at once, even if the replay is paused.
  const [mode, setMode] = useState<Mode>(seekVersion > 0 ? 'following' : 'waiting');
  const resume = () => setMode('following');
  useOnChange(seekVersion, resume);

  // Listens for the user's input and not for `scroll` events, because `scrollTo` in this hook
  // causes those as well and would end the following. One abort removes all three listeners.
  useEffect(() => {
    const listening = new AbortController();
    const options = { signal: listening.signal, passive: true };
    const leave = () => setMode('left');
    const panel = panelRef.current;
    panel?.addEventListener('wheel', leave, options);
    panel?.addEventListener('touchmove', leave, options);
    panel?.addEventListener('keydown', ({ key }) => scrollKeys.includes(key) && leave(), options);
    return () => listening.abort();
  }, [panelRef]);

  // Before the first seek or `resume`, only a playing replay scrolls the panel. In the mode
  // `following`, a paused one does so, too.
  const scrolls = mode === 'following' || (mode === 'waiting' && playing);
  // `seekVersion` is a dependency so that a seek within the same line scrolls to it again.
  useEffect(() => {
    const panel = panelRef.current;
    if (!panel || !scrolls || !activeSegmentId) return undefined;
    const search = new AbortController();
    const { signal } = search;
    async function scrollToSegment(scope: HTMLElement, segment_id: string) {
      const line =
        segmentElement(scope, segment_id) ??
        (await revealTranscriptAnchor([{ kind: 'segment', segment_id }], { scope, signal }));
      // Revealing a line can take a while. If another line has become active by then, the cleanup
      // has aborted this search, and scrolling now would move the panel back to the old line.
      if (line && !signal.aborted) scrollToLine(scope, line);
    }
    void scrollToSegment(panel, activeSegmentId);
    return () => search.abort();
  }, [panelRef, activeSegmentId, scrolls, playing, seekVersion]);

  return { following: mode !== 'left', resume };
}
