/** What is mixed twice comes later than from the microphone, and on a busy device later still. */
export const programDelayMs = 500;
