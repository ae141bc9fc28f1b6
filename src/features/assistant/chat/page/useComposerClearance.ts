import { useCallback } from 'react';
import { composerClearanceVariable } from '#ui/geometry/composerClearance.ts';
import { onSizeChange } from '#ui/geometry/layoutChanges.ts';

/**
 * Stores in a CSS variable how much of the page's bottom the composer covers. Floating elements use the variable to
 * stay above the composer.
 */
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
