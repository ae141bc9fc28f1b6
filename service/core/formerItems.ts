import type { Database } from './database.ts';

/** Events that later ones have outdated, and answers that quote conversations. */
const outdated = `
  kind = 'run_event' AND (json -> '$.item.asrPartial' OR json -> '$.item.liveSummary')
  OR kind = 'answers' AND (id LIKE '% /moments%' OR id LIKE '% /summary/%')
  OR kind = 'last deletion'
`;

/** Takes over a file of the former version, which kept too much and gave no room back. Tells whether it was one. */
export function takeOverFormerItems(database: Database) {
  const [kept] = database.all<{ auto_vacuum: number }>('PRAGMA auto_vacuum');
  if (kept!.auto_vacuum > 0) return false;
  console.log('Taking over what an earlier version has kept');
  try {
    database.run(`DELETE FROM items WHERE ${outdated}`);
    database.run('VACUUM');
  } catch (failure) {
    console.warn(
      `There is too little room for it, so it is as large as it was: ${String(failure)}`,
    );
  }
  return true;
}
