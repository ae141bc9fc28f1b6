/** Markdown of a text in which what begins its only line, as in "> 50 seats" and "24. May", is a word, and no mark of a block. */
export const statement = (text: string): string =>
  text.replace(/^\s*(?:\d+(?=[.)]\s)|(?=>|[#*+-]\s))(?=.*$)/, '$&\\');
