import '#base/unbuilt.ts';

/** What the user still has to do. */
export const HomeTodosCard = (): null => null;
