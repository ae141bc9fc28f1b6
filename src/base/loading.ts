/** How far something has come that is loaded from the service. What it loads stands beside it. */
export interface Loading {
  loading: boolean;
  /** Why the last load failed. */
  error?: unknown;
}

/**
 * Loads into a state. What was there before stays until the new is there, and so does an earlier failure. A new one is
 * found in the state and never reaches the caller.
 */
export async function loadInto<Content extends object>(
  change: (step: Partial<Loading> | (Content & Loading)) => void,
  load: () => Promise<Content>,
): Promise<void> {
  change({ loading: true });
  try {
    change({ ...(await load()), loading: false, error: undefined });
  } catch (error) {
    change({ loading: false, error });
  }
}
