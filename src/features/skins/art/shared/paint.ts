/** Returns the CSS value for a colour of the skin's palette. */
export const paint = (token: `--${string}`, opacity = 1): string =>
  opacity === 1 ? `rgb(var(${token}))` : `rgb(var(${token}) / ${opacity})`;
