/** A retry that takes its time and changes nothing. */
export const demoRetry = () => new Promise((resolve) => setTimeout(resolve, 900));
