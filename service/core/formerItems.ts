import type { Database } from './database.ts';

const summaries = `kind = 'run_event' AND json -> '$.item.liveSummary' IS NOT NULL`;

/** Events that later ones have outdated, and answers that quote conversations. */
const outdated = `
  kind = 'run_event' AND json -> '$.item.asrPartial' IS NOT NULL
  OR ${summaries} AND place NOT IN (SELECT max(place) FROM items WHERE ${summaries} GROUP BY owner, json ->> '$.item.runId')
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
    database.run(
      `UPDATE items SET id = (json ->> '$.item.runId') || ' liveSummary' WHERE ${summaries}`,
    );
    database.run('DROP INDEX IF EXISTS changes');
    database.run('VACUUM');
  } catch (failure) {
    console.warn(
      `There is too little room for it, so it is as large as it was: ${String(failure)}`,
    );
  }
  return true;
}
