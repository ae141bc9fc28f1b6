/** Password of all sample accounts. */
export const samplePassword = 'sample-pass-1';
