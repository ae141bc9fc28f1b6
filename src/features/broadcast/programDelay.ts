/** Longest delay between the microphone and the program stream. Mixing takes more time on a busy device. */
export const programDelayMs = 500;
