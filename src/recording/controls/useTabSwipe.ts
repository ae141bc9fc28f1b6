import '#unbuilt.ts';

export interface TabSwipe {
  ref: (surface: HTMLElement | null) => void;
  /** The path that is sliding in. */
  slidTo?: string;
}

const resting: TabSwipe = { ref: () => undefined };

/** Changes between the main tabs by a swipe over the bound element. */
export const useTabSwipe = (_enabled: boolean): TabSwipe => resting;
