/** Escapes the beginning of a single line, so that "> 50 seats" and "24. May" aren't read as a quote or list. */
export const statement = (text: string): string =>
  text.replace(/^\s*(?:\d+(?=[.)]\s)|(?=>|[#*+-]\s))(?=.*$)/, '$&\\');
