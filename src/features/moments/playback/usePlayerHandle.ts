import { type Ref, type RefObject, useImperativeHandle, useRef } from 'react';

type SeekTo = (milliseconds: number, options?: { play?: boolean }) => void;

/**
 * Lets the page control its player through `ref`. Returns a ref for the play button, which gets the focus when a click
 * elsewhere starts playback, so that the space bar pauses.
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
