import '#unbuilt.ts';

/** The width of the element that is handed to the first result, as it changes; 0 until there is one. */
export const useElementWidth = (): [
  attach: (element: HTMLElement | null) => void,
  width: number,
] => [() => undefined, 0];
