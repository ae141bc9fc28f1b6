/** Of every sample account. */
export const samplePassword = 'sample-pass-1';
