import { deleteDB } from 'idb';

// Browser tests share one origin. Delete all stored data, so that each test file starts like a first visit.
localStorage.clear();
sessionStorage.clear();
const databases = await indexedDB.databases();
await Promise.all(databases.map(({ name }) => deleteDB(name!)));
// Import this module only now, because it reads the stored language.
await import('./firstTexts.ts');
