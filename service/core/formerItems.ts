import type { Database } from './database.ts';

/** What runs told anew each time. Summaries come first: they take most of the room. */
const standings = ['liveSummary', 'asrPartial', 'recordingState', 'speakerMapUpdated'];

/** Leaves out events that later ones have outdated, and answers that quote conversations. */
export function dropOutdated(database: Database) {
  database.run(`
    DELETE FROM items WHERE kind = 'last deletion'
    OR kind = 'answers' AND (id LIKE '% /moments%' OR id LIKE '% /summary/%')
  `);
  const runId = `json ->> '$.item.runId'`;
  for (const standing of standings) {
    const told = `kind = 'run_event' AND json -> '$.item.${standing}' IS NOT NULL`;
    const last = `SELECT max(place) FROM items WHERE ${told} GROUP BY owner, ${runId}`;
    database.run(`DELETE FROM items WHERE ${told} AND place NOT IN (${last})`);
    database.run(`UPDATE items SET id = ${runId} || ' ${standing}' WHERE ${told}`);
  }
}

/** Whether the file is one of the former version, which kept too much and gave no room back. */
export function isFormer(database: Database) {
  const [kept] = database.all<{ auto_vacuum: number }>('PRAGMA auto_vacuum');
  return kept!.auto_vacuum === 0;
}

/** Takes over a file of the former version. Tells whether it was one. */
export function takeOverFormerItems(database: Database) {
  if (!isFormer(database)) return false;
  console.log('Taking over what an earlier version has kept');
  try {
    dropOutdated(database);
    database.run('DROP INDEX IF EXISTS changes');
    database.run('VACUUM');
  } catch (failure) {
    console.warn(
      `There is too little room for it, so it is as large as it was: ${String(failure)}`,
    );
  }
  return true;
}
