/** Whether an error means that the device has no storage left. */
export const isDiskFull = (failure: unknown): boolean =>
  failure instanceof Error && failure.name === 'QuotaExceededError';
