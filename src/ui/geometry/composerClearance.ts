/** The root's variable that says how much of the page's lower end the chat's composer takes. */
export const composerClearanceVariable = '--vl-chat-composer-clearance';

/** Puts the lower edge of a dock just above the composer. */
export const aboveComposerClass = 'bottom-[calc(var(--vl-chat-composer-clearance,156px)+12px)]';

/** The pixels that a dock leaves free below it. */
export function composerClearance(): number {
  const root = getComputedStyle(document.documentElement);
  const clearance = Number.parseFloat(root.getPropertyValue(composerClearanceVariable));
  return (Number.isFinite(clearance) ? clearance : 156) + 12;
}
