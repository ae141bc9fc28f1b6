/**
 * Longest delay between the microphone and the program stream, whose sound is mixed twice. Mixing takes more time on a
 * busy device.
 */
export const programDelayMs = 500;
