/** The loading state of content from the service. A store has these members beside the content itself. */
export interface Loading {
  loading: boolean;
  /** The error of the last attempt. */
  error?: unknown;
}

/** Loads content into a state. An error is written into the state, not thrown. */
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
