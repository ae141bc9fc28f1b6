/**
 * The longest delay of the program stream behind the microphone. Its sound is mixed twice, which takes more time on a
 * busy device.
 */
export const programDelayMs = 500;
