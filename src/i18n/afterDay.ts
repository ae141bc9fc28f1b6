/** The months as they follow the number of a day, in the languages that write a point behind it. */
const months = {
  cs: 'ledna února března dubna května června července srpna září října listopadu prosince',
  da: 'januar februar marts april maj juni juli august september oktober november december',
  de: 'Januar Februar März April Mai Juni Juli August September Oktober November Dezember',
  et: 'jaanuar veebruar märts aprill mai juuni juuli august september oktoober november detsember',
  fi: 'tammikuuta helmikuuta maaliskuuta huhtikuuta toukokuuta kesäkuuta heinäkuuta elokuuta syyskuuta lokakuuta marraskuuta joulukuuta',
  hr: 'siječnja veljače ožujka travnja svibnja lipnja srpnja kolovoza rujna listopada studenoga prosinca',
  hu: 'január február március április május június július augusztus szeptember október november december',
  is: 'janúar febrúar mars apríl maí júní júlí ágúst september október nóvember desember',
  lv: 'janvāris februāris marts aprīlis maijs jūnijs jūlijs augusts septembris oktobris novembris decembris',
  nb: 'januar februar mars april mai juni juli august september oktober november desember',
  sk: 'januára februára marca apríla mája júna júla augusta septembra októbra novembra decembra',
  sl: 'januar februar marec april maj junij julij avgust september oktober november december',
  sr: 'јануар фебруар март април мај јун јул август септембар октобар новембар децембар',
  'sr-Latn': 'januar februar mart april maj jun jul avgust septembar oktobar novembar decembar',
};

const monthNames = Object.values(months)
  .flatMap((names) => names.split(' '))
  .map((name) => String.raw`${name.slice(0, 3)}(?:\p{L}?\.|${name.slice(3)}(?!\p{L}))`);

/** What follows the number of a day, as in "1. 6. 2026", "1. Mai" and "24. Dez.", and the number of no item. */
export const afterDay = new RegExp(String.raw`^(?:\d+[.)](?:\s|$)|${monthNames.join('|')})`, 'iu');
