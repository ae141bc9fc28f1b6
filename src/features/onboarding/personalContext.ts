export const maxContextLength = 2048;

/** Begins a new line with a sentence that the user can go on writing. */
export const appendPrompt = (text: string, prompt: string): string =>
  `${text && `${text}\n`}${prompt} `.slice(0, maxContextLength);
