/** Returns a text with at most `length` letters. A text that was cut ends with “…”. */
export const shortened = (text: string, length: number) => {
  const letters = [...text];
  return letters.length > length ? `${letters.slice(0, length - 1).join('')}…` : text;
};
