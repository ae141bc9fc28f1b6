/** What follows the number of a day, as in "1. 6. 2026", "1. Mai" and "24. Dez.", and the number of no item. */
export const afterDay =
  /^(?:\d+[.)](?:\s|$)|(?:Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)\b|(?:Jan|Feb|Mär|Apr|Jun|Jul|Aug|Sept?|Okt|Nov|Dez)\.)/;
