/** Of the element that holds a section, so that one can be led there. */
export const sectionAnchorId = (sectionId: string): string => `summary-section-${sectionId}`;
