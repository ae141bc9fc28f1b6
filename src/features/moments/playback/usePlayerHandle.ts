import { type Ref, type RefObject, useImperativeHandle, useRef } from 'react';

type SeekTo = (milliseconds: number, options?: { play?: boolean }) => void;

/**
 * Lets the page control its player through `ref`, and returns a ref for the play button. When a click elsewhere on the
 * page starts playback, the play button gets the focus, so that the space bar pauses. For keyboard users, the focus
 * doesn't move.
 */
export function usePlayerHandle(
  ref: Ref<{ seekTo: SeekTo }> | undefined,
  seekTo: SeekTo,
): RefObject<HTMLButtonElement | null> {
  const toggle = useRef<HTMLButtonElement>(null);
  useImperativeHandle(
    ref,
    () => ({
      seekTo(milliseconds, options) {
        seekTo(milliseconds, options);
        if (options?.play && !document.activeElement?.matches(':focus-visible'))
          toggle.current?.focus({ preventScroll: true });
      },
    }),
    [seekTo],
  );
  return toggle;
}
