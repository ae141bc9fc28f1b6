/** Whether this device has no room left for what it was to keep. */
export const isDiskFull = (failure: unknown): boolean =>
  failure instanceof Error && failure.name === 'QuotaExceededError';
