/**
 * Returns Markdown for a text that may begin like a list, quote or heading. If the text is a single line, its beginning
 * is escaped, so that "> 50 seats" and "24. May" stay text.
 */
export const statement = (text: string): string =>
  text.replace(/^\s*(?:\d+(?=[.)]\s)|(?=>|[#*+-]\s))(?=.*$)/, '$&\\');
