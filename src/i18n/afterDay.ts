/** Matches the rest of a German date after "1.", for example "Mai". Such a "1." doesn't begin a numbered list. */
export const afterDay =
  /^(?:\d+[.)](?:\s|$)|(?:Januar|Februar|März|April|Mai|Juni|Juli|August|September|Oktober|November|Dezember)\b|(?:Jan|Feb|Mär|Apr|Jun|Jul|Aug|Sept?|Okt|Nov|Dez)\.)/;
