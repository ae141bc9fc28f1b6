/** What follows the number of a day, as in "1. 6. 2026" and "1. Mai", and the number of no item. */
export const afterDay =
  /^(?:\d+[.)](?:\s|$)|(?:Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)\b)/;
