import '#base/unbuilt.ts';

/** Which editors the page of a moment can open besides that of the summary. */
export const detailEditors = { transcript: false };
