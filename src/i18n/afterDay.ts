/**
 * Matches what follows the day in a German date, as in "1. 6. 2026", "1. Mai" and "24. Dez.". Such a "1." doesn't begin
 * a numbered list.
 */
export const afterDay =
  /^(?:\d+[.)](?:\s|$)|(?:Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)\b|(?:Jan|Feb|Mär|Apr|Jun|Jul|Aug|Sept?|Okt|Nov|Dez)\.)/;
