/** The CSS variable on the root element that holds how much space the chat composer takes at the bottom of the page. */
export const composerClearanceVariable = '--vl-chat-composer-clearance';

/** Places a floating button just above the chat composer. */
export const aboveComposerClass = 'bottom-[calc(var(--vl-chat-composer-clearance,156px)+12px)]';

/** Returns how much space a floating button must leave below for the chat composer, in pixels. */
export function composerClearance(): number {
  const root = getComputedStyle(document.documentElement);
  const clearance = Number.parseFloat(root.getPropertyValue(composerClearanceVariable));
  return (Number.isFinite(clearance) ? clearance : 156) + 12;
}
