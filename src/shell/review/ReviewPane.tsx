import '#unbuilt.ts';

/** The right column of the workspace frame: what is open beside the page. */
export const ReviewPane = (): null => null;
