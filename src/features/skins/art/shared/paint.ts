/** The colour that the skin's palette holds under this name. */
export const paint = (token: `--${string}`, opacity = 1): string =>
  opacity === 1 ? `rgb(var(${token}))` : `rgb(var(${token}) / ${opacity})`;
