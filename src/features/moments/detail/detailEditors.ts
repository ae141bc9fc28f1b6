import '#base/unbuilt.ts';

/** Which editors the page of a moment can open. */
export const detailEditors = { summary: true, transcript: false };
