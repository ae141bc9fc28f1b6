/** Returns the id of the element that contains a section, for example to scroll to it. */
export const sectionAnchorId = (sectionId: string): string => `summary-section-${sectionId}`;
