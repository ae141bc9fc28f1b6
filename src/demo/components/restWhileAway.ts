import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import './restWhileAway.css';

/** Goes to what surrounds moving pictures: they stand still while nobody can see them. */
export const restWhileAway = (surrounding: HTMLElement) =>
  observeVisibility(surrounding, (isSeen) => surrounding.toggleAttribute('data-away', !isSeen));
