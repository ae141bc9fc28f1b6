const patience = 5000;

/** Whether a reload would find the client again. Where it would not, the user must be left with the page they have. */
export const isSiteReachable = (): Promise<boolean> =>
  fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(patience) }).then(
    ({ ok }) => ok,
    () => false,
  );
