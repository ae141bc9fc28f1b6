import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import './pauseWhileHidden.css';

/**
 * Pauses the animations in an element while the element is out of view. Pass this function to the element as its `ref`.
 */
export const pauseWhileHidden = (surrounding: HTMLElement) =>
  observeVisibility(surrounding, (isSeen) => surrounding.toggleAttribute('data-away', !isSeen));
