import { deleteDB } from 'idb';

// Browser tests share one origin: each file starts with what a first visit finds.
localStorage.clear();
sessionStorage.clear();
const databases = await indexedDB.databases();
await Promise.all(databases.map(({ name }) => deleteDB(name!)));
