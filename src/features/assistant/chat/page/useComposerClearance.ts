import { useCallback } from 'react';
import { composerClearanceVariable } from '#ui/geometry/composerClearance.ts';
import { onSizeChange } from '#ui/geometry/layoutChanges.ts';

/** Tells what floats over the page how much of its lower end the composer takes. */
export const useComposerClearance = (enabled: boolean) =>
  useCallback(
    (composer: HTMLElement | null) => {
      if (!composer || !enabled) return undefined;
      const { style } = document.documentElement;
      const measure = () => {
        const taken = window.innerHeight - composer.getBoundingClientRect().top;
        style.setProperty(composerClearanceVariable, `${Math.max(0, Math.round(taken))}px`);
      };
      measure();
      const stop = onSizeChange([composer], measure);
      return () => {
        stop();
        style.removeProperty(composerClearanceVariable);
      };
    },
    [enabled],
  );
