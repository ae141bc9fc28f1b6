/** Simulates a request that succeeds after a short time. */
export const demoRetry = () => new Promise((resolve) => setTimeout(resolve, 900));
