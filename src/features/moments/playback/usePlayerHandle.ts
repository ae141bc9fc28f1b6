import { type Ref, type RefObject, useImperativeHandle, useRef } from 'react';

type SeekTo = (milliseconds: number, options?: { play?: boolean }) => void;

/**
 * Lets a page move its player. Returns the place for the button that pauses: after a click that plays something, the
 * space bar presses it. Whoever uses the keys goes on where they are.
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
